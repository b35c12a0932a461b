// Another account on this device.
#pragma once

#include <cstdint>
#include <string>

namespace game {

struct FbConnectAndLinkServices {
  // Goes on with that account; the same one only gets new tokens. The data of an account that was here before
  // are reset, and the caller synchronises those of the new one. The old account waits for a logout, unless
  // Facebook brings it back. What was paid for and isn't confirmed goes along. Tells whether one account took
  // the place of another.
  static bool SwitchUser(int64_t newUserId, const std::string& newToken, const std::string& newFbId,
                         const std::string& newFbToken);
};

}  // namespace game
