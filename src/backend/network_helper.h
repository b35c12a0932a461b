// Whether the device is online.
#pragma once

#include <optional>
#include <string_view>

#include "engine/per_run.h"

namespace game {

struct NetworkHelper {
  static bool IsThereConnection();
  // Shows that dialog, or says that there is no connection.
  static void ShowIfConnected(std::string_view dialog, bool showAfterActiveIsClosed);

  // Tests set the answer here; else the device is asked.
  static inline engine::PerRun<std::optional<bool>> Connected;
};

}  // namespace game
