// The values that the game keeps in engine::Preferences, beside the database.
#pragma once

#include <string_view>

namespace game {

// A full wipe removes these. Others stay: the first one here, "CrownRush", "OpenGameTime", "CashTutorial" and
// "CashUserPref".
struct PreferenceKeys {
  // How many days the game was opened on.
  static constexpr std::string_view OPEN_GAME_DAYS = "ContinuousOpenGameDays";

  static constexpr std::string_view EGO_COUNTER = "KeyEgoCounter";  // extra moves offered for free
  static constexpr std::string_view REAL_TIME_SINCE_MARK = "RTSM";  // see FocusListener
  static constexpr std::string_view RESOLUTION_TIMEOUT = "Resolution_Timeout";
  static constexpr std::string_view UNLOCKED_EPISODE = "UnlockedEpisode";  // the last one announced
  static constexpr std::string_view ENVIRONMENT = "Environment";           // development or production
  static constexpr std::string_view GAME_PLAY_CRASH = "GamePlayCrash";     // of older versions
  static constexpr std::string_view LAST_LOG_FILE = "LastLogFile";
  static constexpr std::string_view NOTIFICATIONS_FLAG = "NotificationsFlag";
  static constexpr std::string_view INBOX_ERROR_PREFIX = "Inbox_Error_";  // + sender: a request that failed
  static constexpr std::string_view LAST_DEVICE_ID = "LastDeviceId";  // the one that the server accepted last
  static constexpr std::string_view CONSENT_INITIAL = "ConsentInitial";
  static constexpr std::string_view CONSENT_STATUS = "ConsentStatus";
  static constexpr std::string_view CONSENT_USERS = "ConsentUsers";
  static constexpr std::string_view CONSENT_TIMESTAMP = "ConsentTimestamp";

  static void RemoveAll();
};

}  // namespace game
