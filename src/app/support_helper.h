// The help desk, which this game doesn't have: what asks for it gets quiet answers.
#pragma once

#include "data/preference_keys.h"
#include "engine/per_run.h"
#include "engine/preferences.h"

namespace game {

struct SupportHelper {
  static inline engine::PerRun<bool> IsHelpDeskEnabledByBackend{false};
  // Answers that the player has not read.
  static inline engine::PerRun<int> HelpDeskUnreadMessageCount{0};

  // The game server has the log that waited to be sent.
  static void LogFileUploaded() { engine::Preferences::Current().DeleteKey(PreferenceKeys::LAST_LOG_FILE); }
};

}  // namespace game
