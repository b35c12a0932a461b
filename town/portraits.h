// The pictures that people show of themselves: creatures of the game, each on a ground of its own.
#pragma once

#include <cstdint>

#include "engine/image.h"

namespace town {

// Takes their faces from the game's pictures, in another thread: that is longer than a frame.
void PreparePortraits();
// Square, of whoever has that number at Facebook.
engine::Image PortraitOf(int64_t number);

}  // namespace town
