// Levels that mix all kinds of pieces, for runs that look for what nobody thought of.
#pragma once

#include <string>

namespace game {

// The drawing of a level that the packer would take: cubes, and pieces of all kinds between them, also in
// cages, behind walls, under ivy and in bubbles. The same seed gives the same one. Pieces that never leave
// stand on the floor, so the goals can always be met.
std::string DrawRandomLevel(unsigned seed);

}  // namespace game
