// Draws the game smaller than a wide display: that saves a third of the work and can hardly be seen.
#pragma once

#include <functional>
#include <string_view>

#include "engine/pixel_size.h"

namespace game {

struct ScreenResolutionScaler {
  // Told what has happened, and after how many seconds it was given up (0: it wasn't).
  using Completion = std::function<void(std::string_view result, float timeout)>;

  // Asks for the smaller size. Displays of up to 800 pixels in width stay as they are, and so does one that
  // didn't follow within two seconds at some earlier start.
  static void SetResolution(Completion onComplete);
  // The size that is asked for.
  static engine::PixelSize SizeFor(engine::PixelSize display);
};

}  // namespace game
