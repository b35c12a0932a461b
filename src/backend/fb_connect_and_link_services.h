// Switches between accounts.
#pragma once

#include <cstdint>
#include <string>

namespace game {

struct FbConnectAndLinkServices {
  // Switches to this account, or stores new tokens if it is the current one. Deletes the data of the previous
  // account, so the caller has to fetch the data of the new one. Purchases that the server hasn't confirmed
  // are added to the new account. If the previous account isn't connected to Facebook, it is kept as a guest
  // account (see UserIdHelper). Returns whether one account has replaced another.
  static bool SwitchUser(int64_t newUserId, const std::string& newToken, const std::string& newFbId,
                         const std::string& newFbToken);
};

}  // namespace game
