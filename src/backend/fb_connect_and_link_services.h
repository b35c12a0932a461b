// Switches between accounts.
#pragma once

#include <cstdint>
#include <string>

namespace game {

struct FbConnectAndLinkServices {
  // Switches to the account `newUserId`, or stores the new tokens if that is already the current account.
  // Deletes the previous account's data from this device, so the caller has to fetch the data of the new
  // account. Purchases that the server hasn't confirmed are added to the new account. If the previous account
  // isn't connected to Facebook, its id and token are stored, so that the player can return to it (see
  // UserIdHelper). Returns true if the player had a different account before.
  static bool SwitchUser(int64_t newUserId, const std::string& newToken, const std::string& newFbId,
                         const std::string& newFbToken);
};

}  // namespace game
