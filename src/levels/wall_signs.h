// Where walls carry the sign that counts their cubes.
#pragma once

#include "levels/level_meta_data.h"

namespace game {

// A sign stands in the middle of its wall. Where it would hide other cells there, or another wall's sign, the
// pieces of the wall are told of a better place.
void PlaceWallSigns(LevelMetaData& level);

}  // namespace game
