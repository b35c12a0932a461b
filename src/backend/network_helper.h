// Checks whether the device is online, and how fast the connection is.
#pragma once

#include <array>
#include <functional>
#include <optional>
#include <string_view>

#include "engine/per_run.h"

namespace game {

// Response times of a public page and of the game server, in milliseconds: three requests to each.
struct PingTimes {
  std::array<int, 3> PublicPage{}, GameServer{};
};

struct NetworkHelper {
  static bool IsThereConnection();
  // Shows the dialog if the device is online, and otherwise a message that there is no connection.
  static void ShowIfConnected(std::string_view dialog, bool showAfterActiveIsClosed);

  // Measures the speed of the connection. Reports the last result immediately if it is less than a minute
  // old.
  static void RequestPing(std::function<void(const PingTimes&)> onComplete);

  // Set by tests to simulate being online or offline. If empty, the device's actual state is used.
  static inline engine::PerRun<std::optional<bool>> Connected;
};

}  // namespace game
