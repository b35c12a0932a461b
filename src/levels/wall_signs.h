// Places the sign of each wall: the fireworks that show how many cubes the wall still needs.
#pragma once

#include "levels/level_meta_data.h"

namespace game {

// Chooses the position of each wall's sign: the middle of the wall or, if the sign would hide other cells or
// another sign there, a better position, which is stored in the pieces of the wall.
void PlaceWallSigns(LevelMetaData& level);

}  // namespace game
