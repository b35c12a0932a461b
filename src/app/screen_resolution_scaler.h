// Lowers the resolution of the game on wide displays. This saves a third of the work and is hardly visible.
#pragma once

#include <functional>
#include <string_view>

#include "engine/pixel_size.h"

namespace game {

struct ScreenResolutionScaler {
  // Called with the result and, if the display didn't change in time, the time limit in seconds (otherwise
  // 0).
  using Completion = std::function<void(std::string_view result, float timeout)>;

  // Requests the lower resolution. Displays with a width of up to 800 pixels keep theirs, and so does a
  // display that didn't change within two seconds at an earlier start.
  static void SetResolution(Completion onComplete);
  // Returns the resolution to request for a display.
  static engine::PixelSize ResolutionFor(engine::PixelSize display);
};

}  // namespace game
