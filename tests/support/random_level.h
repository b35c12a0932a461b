// Random levels with all types of pieces, for finding unexpected errors.
#pragma once

#include <string>

namespace game {

// Returns the drawing of a valid level: cubes mixed with pieces of all types, some of them in cages, behind
// walls, under ivy or in bubbles. The same seed gives the same level. Pieces that can't be removed are in the
// bottom row, so that all goals can be met.
std::string DrawRandomLevel(unsigned seed);

}  // namespace game
