// The help desk, which this game doesn't have: what asks for it gets quiet answers.
#pragma once

#include <string>

#include "data/preference_keys.h"
#include "data/user_id_helper.h"
#include "engine/per_run.h"
#include "engine/preferences.h"

namespace game {

struct SupportHelper {
  static inline engine::PerRun<bool> IsHelpDeskEnabledByBackend{false};
  // Answers that the player has not read.
  static inline engine::PerRun<int> HelpDeskUnreadMessageCount{0};

  // The name under which the player asks for help.
  static std::string GetPlayerNickName() {
    const std::string& name = UserIdHelper::Instance()->NickName();
    return name.empty() ? "Player" : name;
  }

  // The game server has the log that waited to be sent.
  static void LogFileUploaded() { engine::Preferences::Current().DeleteKey(PreferenceKeys::LAST_LOG_FILE); }
};

}  // namespace game
