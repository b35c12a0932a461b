// Lowers the resolution of the game on wide displays. This saves a third of the work and is hardly visible.
#pragma once

#include <functional>
#include <string_view>

#include "engine/pixel_size.h"

namespace game {

struct ScreenResolutionScaler {
  // Called when the resolution has changed, or when it is certain that it won't. `result`: outcome, as a text
  // for the log. `timeout`: seconds waited in vain for the change; 0 if there was no timeout.
  using Completion = std::function<void(std::string_view result, float timeout)>;

  // Requests the lower resolution. Displays up to 800 pixels wide keep their resolution. So do devices that
  // failed to change it within two seconds at an earlier start.
  static void SetResolution(Completion onComplete);
  // Returns the resolution to request for a display.
  static engine::PixelSize ResolutionFor(engine::PixelSize display);
};

}  // namespace game
