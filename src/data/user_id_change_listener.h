// Makes the game send the device's analytics id to the server again after a change of account.
#pragma once

#include "data/preference_keys.h"
#include "engine/preferences.h"

namespace game {

struct UserIdChangeListener {
  // Called when the active account may have changed. The game then sends this device's analytics id to the
  // server again, because the server stores the id separately for each account.
  static void UserIdChanged() { engine::Preferences::Current().DeleteKey(PreferenceKeys::LAST_DEVICE_ID); }
};

}  // namespace game
