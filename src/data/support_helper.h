// Placeholder for a help desk, which this game doesn't have.
#pragma once

#include "data/preference_keys.h"
#include "engine/per_run.h"
#include "engine/preferences.h"

namespace game {

struct SupportHelper {
  static inline engine::PerRun<bool> IsHelpDeskEnabledByBackend{false};
  // Number of replies that the player hasn't read.
  static inline engine::PerRun<int> HelpDeskUnreadMessageCount{0};

  // Called when the game server has received the pending log.
  static void LogFileUploaded() { engine::Preferences::Current().DeleteKey(PreferenceKeys::LAST_LOG_FILE); }
};

}  // namespace game
