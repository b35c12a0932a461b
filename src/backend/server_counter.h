// How far the game server has counted the changes of the account, and what that says of this device.
#pragma once

#include <cstdint>
#include <string_view>

namespace game {

enum class Standing {
  Newest,   // nobody else has changed anything
  Outdone,  // another device has gone on with the account, or a copy of this one
  Ahead     // the server has gone back to a backup, or reads a copy of its data that lags behind
};

// Each device keeps the number that the server has confirmed to it (FastPropertiesHelper::SyncId). It only
// grows, so a lower one is the server's own mistake, whoever was there last.
struct ServerCounter {
  // By the device that the server saw last ("skip" for any), and its number now. If that device has this
  // one's id, but is further, it was a copy of this phone, or somebody has repeated a request: then this one
  // gets a new id.
  static Standing Judge(std::string_view lastDeviceId, int64_t number);
  // This device was the newest: from now on it counts from the server's number, as what went out has arrived.
  static void CatchUp(int number);
  // What lags behind is asked again after so long.
  static constexpr float SecondsToCatchUp = 2;
};

}  // namespace game
