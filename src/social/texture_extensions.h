// Pictures in other sizes.
#pragma once

#include "engine/image.h"

namespace game {

struct TextureExtensions {
  // Draws the picture anew in that size; a side below 1 counts as 1. Each new pixel is the mean of what it
  // covers, so that a small copy stays smooth.
  static void ResizePro(engine::Image& picture, int width, int height);
};

}  // namespace game
