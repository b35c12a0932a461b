// The developers' scene for trying out single levels.
#pragma once

#include "engine/per_run.h"

namespace game {

struct LevelLoaderController {
  // The level being played comes from there, so nothing of it is recorded.
  static inline engine::PerRun<bool> IsOnlineLevel{false}, IsOfflineLevel{false};
  static bool IsTestLevel() { return IsOnlineLevel || IsOfflineLevel; }
  // The number that its dialogs show; -1: its own.
  static inline engine::PerRun<int> FakeLevelNo{-1};
};

}  // namespace game
