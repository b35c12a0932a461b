// What follows from another account.
#pragma once

#include "data/preference_keys.h"
#include "engine/preferences.h"

namespace game {

struct UserIdChangeListener {
  // Called whenever the active account may have changed: the server has to accept this device anew.
  static void UserIdChanged() { engine::Preferences::Current().DeleteKey(PreferenceKeys::LAST_DEVICE_ID); }
};

}  // namespace game
