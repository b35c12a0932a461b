// Whether the device is online.
#pragma once

#include <string_view>

#include "engine/per_run.h"

namespace game {

struct NetworkHelper {
  static bool IsThereConnection() { return Connected; }
  // Shows that dialog, or says that there is no connection.
  static void ShowIfConnected(std::string_view dialog, bool showAfterActiveIsClosed);

  // As long as the device isn't asked, it counts as online.
  static inline engine::PerRun<bool> Connected{true};
};

}  // namespace game
