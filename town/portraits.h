// Profile pictures: creatures from the game on coloured backgrounds.
#pragma once

#include <cstdint>

#include "engine/image.h"

namespace town {

// Cuts the faces out of the game's pictures. This happens on another thread, as it takes longer than a frame.
void PreparePortraits();
// Returns the square profile picture of the Facebook user with this id.
engine::Image PortraitOf(int64_t number);

}  // namespace town
