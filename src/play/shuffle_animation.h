// The flight of a cube to its new cell when the board is shuffled.
#pragma once

#include "board/sorting.h"

namespace game {

class Cell;
class Item;

// The piece is in the target cell already; it takes the sorting of its new row on the way. Falls and taps
// wait.
void ShuffleWith(Item& item, Cell& target, Sorting targetSorting);

}  // namespace game
