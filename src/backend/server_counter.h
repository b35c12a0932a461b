// Compares the game server's counter of account changes with this device's, to find out which of them is up
// to date.
#pragma once

#include <cstdint>
#include <string_view>

namespace game {

enum class SyncState {
  UpToDate,        // no other device has changed the account
  DeviceOutdated,  // another device, perhaps one restored from this one's backup, has changed the account
  ServerOutdated   // the server was restored from a backup, or reads from a replica that lags behind
};

// The game server counts the changes of each account. Each device stores the last number that the server has
// confirmed (FastPropertiesHelper::SyncId). The server's counter only grows. If it is lower than a device's
// number, the server has lost data or reads an old copy.
struct ServerCounter {
  // Compares the server's change counter with this device's. `lastDeviceId`: id of the device that made the
  // last change to the account ("skip" matches any); `number`: the server's counter. If another device seems
  // to use the same id, this device gets a new one.
  static SyncState Compare(std::string_view lastDeviceId, int64_t number);
  // Stores the server's change counter after Compare has returned UpToDate. If the counter is higher than the
  // stored one, the server has received the balances that this device sent last, so they count as confirmed.
  static void Adopt(int number);
  // Delay in seconds before a request is sent again to a server with outdated data.
  static constexpr float RetryDelay = 2;
};

}  // namespace game
