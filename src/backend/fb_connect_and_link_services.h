// Another account on this device.
#pragma once

#include <cstdint>
#include <string>

namespace game {

struct FbConnectAndLinkServices {
  // Goes on with that account; the same one only gets new tokens. The data of an account that was here before
  // are reset, and the caller synchronises those of the new one. With `saveOldUser` the old account waits for
  // a logout, unless one waits already. What a beginner paid for before he installed the game anew goes
  // along. Tells whether one account took the place of another.
  static bool SwitchUser(int64_t newUserId, const std::string& newToken, const std::string& newFbId,
                         const std::string& newFbToken, bool saveOldUser);
};

}  // namespace game
