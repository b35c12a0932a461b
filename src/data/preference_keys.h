// Keys of the values that the game stores in engine::Preferences, outside the database.
#pragma once

#include <string_view>

namespace game {

// Keys of values in engine::Preferences. A full wipe deletes these values, except OPEN_GAME_DAYS and keys
// that start with INBOX_ERROR_PREFIX. It also keeps values whose keys are defined in other files.
struct PreferenceKeys {
  // Number of days on which the game was opened.
  static constexpr std::string_view OPEN_GAME_DAYS = "ContinuousOpenGameDays";

  static constexpr std::string_view EGO_COUNTER = "KeyEgoCounter";  // counts offers of extra moves
  static constexpr std::string_view REAL_TIME_SINCE_MARK = "RTSM";  // see RunningTime
  static constexpr std::string_view RESOLUTION_TIMEOUT = "Resolution_Timeout";
  static constexpr std::string_view UNLOCKED_EPISODE = "UnlockedEpisode";  // not set by this version
  static constexpr std::string_view ENVIRONMENT = "Environment";           // development or production
  static constexpr std::string_view GAME_PLAY_CRASH = "GamePlayCrash";     // only in older versions
  static constexpr std::string_view LAST_LOG_FILE = "LastLogFile";
  static constexpr std::string_view NOTIFICATIONS_FLAG = "NotificationsFlag";
  static constexpr std::string_view INBOX_ERROR_PREFIX =
      "Inbox_Error_";  // + sender: set when a life without an id has been reported
  static constexpr std::string_view LAST_DEVICE_ID =
      "LastDeviceId";  // last analytics id accepted by the server
  static constexpr std::string_view CONSENT_INITIAL = "ConsentInitial";
  static constexpr std::string_view CONSENT_STATUS = "ConsentStatus";
  static constexpr std::string_view CONSENT_USERS = "ConsentUsers";
  static constexpr std::string_view CONSENT_TIMESTAMP = "ConsentTimestamp";

  static void RemoveAll();
};

}  // namespace game
