// Resizes pictures.
#pragma once

#include "engine/image.h"

namespace game {

struct TextureExtensions {
  static void ResizePro(engine::Image& picture, int width, int height) {
    picture = picture.Resized(width, height);
  }
};

}  // namespace game
