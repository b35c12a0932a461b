#include "data/preference_keys.h"

#include "engine/preferences.h"

namespace game {

void PreferenceKeys::RemoveAll() {
  engine::Preferences& preferences = engine::Preferences::Current();
  for (std::string_view key :
       {EGO_COUNTER, REAL_TIME_SINCE_MARK, RESOLUTION_TIMEOUT, UNLOCKED_EPISODE, ENVIRONMENT, GAME_PLAY_CRASH,
        LAST_LOG_FILE, NOTIFICATIONS_FLAG, INBOX_ERROR_PREFIX, LAST_DEVICE_ID, CONSENT_INITIAL,
        CONSENT_STATUS, CONSENT_USERS, CONSENT_TIMESTAMP})
    preferences.DeleteKey(key);
  preferences.Save();
}

}  // namespace game
