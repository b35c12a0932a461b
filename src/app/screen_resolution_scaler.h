// Lowers the resolution of the game on wide displays. This saves a third of the work and is hardly visible.
#pragma once

#include <functional>
#include <string_view>

#include "engine/pixel_size.h"

namespace game {

struct ScreenResolutionScaler {
  // Called when the request has ended. `result`: text for the log. `timeout`: the time limit in seconds if
  // the display didn't change in time, otherwise 0.
  using Completion = std::function<void(std::string_view result, float timeout)>;

  // Requests the lower resolution. Displays up to 800 pixels wide keep their resolution. So do displays that
  // didn't change within two seconds at an earlier start.
  static void SetResolution(Completion onComplete);
  // Returns the resolution to request for a display.
  static engine::PixelSize ResolutionFor(engine::PixelSize display);
};

}  // namespace game
