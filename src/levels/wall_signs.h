// Places the sign of each wall: a picture of fireworks with the number of cubes that the wall still needs.
#pragma once

#include "levels/level_meta_data.h"

namespace game {

// Chooses the position of each wall's sign, which is normally the middle of the wall. If the sign would hide
// other cells or signs there, stores a better position in the pieces of the wall.
void PlaceWallSigns(LevelMetaData& level);

}  // namespace game
