// Places the sign of each wall: the fireworks that show how many cubes the wall still needs.
#pragma once

#include "levels/level_meta_data.h"

namespace game {

// By default, a sign is in the middle of its wall. If it would hide other cells or another wall's sign there,
// a better position is stored in the pieces of the wall.
void PlaceWallSigns(LevelMetaData& level);

}  // namespace game
