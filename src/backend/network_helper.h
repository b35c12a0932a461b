// Whether the device is online, and how fast.
#pragma once

#include <array>
#include <functional>
#include <optional>
#include <string_view>

#include "engine/per_run.h"

namespace game {

// How long three requests took to a public page, and three to the game server, in milliseconds.
struct PingTimes {
  std::array<int, 3> PublicPage{}, GameServer{};
};

struct NetworkHelper {
  static bool IsThereConnection();
  // Shows that dialog, or says that there is no connection.
  static void ShowIfConnected(std::string_view dialog, bool showAfterActiveIsClosed);

  // Measures how fast the network is; what was measured less than a minute ago is told at once.
  static void RequestPing(std::function<void(const PingTimes&)> onComplete);

  // Tests set the answer here; else the device is asked.
  static inline engine::PerRun<std::optional<bool>> Connected;
};

}  // namespace game
