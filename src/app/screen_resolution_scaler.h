// Lowers the resolution of the game on wide displays. This saves a third of the work and is hardly visible.
#pragma once

#include <functional>
#include <string_view>

#include "engine/pixel_size.h"

namespace game {

struct ScreenResolutionScaler {
  // Called with the outcome of SetResolution. `result`: text for the log; `timeout`: seconds until the change
  // timed out, or 0 if it didn't.
  using Completion = std::function<void(std::string_view result, float timeout)>;

  // Requests a lower resolution. Keeps the current one if the display is at most 800 pixels wide, or if a
  // change has timed out before.
  static void SetResolution(Completion onComplete);
  // Returns the resolution for a display: 80 % of its size, but at least 800 pixels wide. Narrower displays
  // keep their size.
  static engine::PixelSize ResolutionFor(engine::PixelSize display);
};

}  // namespace game
