// Switches between accounts.
#pragma once

#include <cstdint>
#include <string>

namespace game {

struct FbConnectAndLinkServices {
  // Switches to this account, or stores new tokens if it is the current one. Deletes the data of the previous
  // account; the caller then has to fetch the data of the new one. A previous account that isn't connected to
  // Facebook is kept as a guest account (see UserIdHelper). Purchases that the server hasn't confirmed are
  // added to the new account. Returns whether one account has replaced another.
  static bool SwitchUser(int64_t newUserId, const std::string& newToken, const std::string& newFbId,
                         const std::string& newFbToken);
};

}  // namespace game
