// Resizes pictures.
#pragma once

#include "engine/image.h"

namespace game {

struct TextureExtensions {
  // Resizes the picture. Each new pixel is the average of the area it covers, so that a smaller copy stays
  // smooth. A width or height below 1 counts as 1.
  static void ResizePro(engine::Image& picture, int width, int height);
};

}  // namespace game
