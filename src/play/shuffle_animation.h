// Flies a cube to its new cell when the board is shuffled.
#pragma once

#include "board/sorting.h"

namespace game {

class Cell;
class Item;

// The piece must already be in the target cell. During the flight it changes to the drawing order of its new
// row. Falls and taps are blocked until it arrives.
void ShuffleWith(Item& item, Cell& target, Sorting targetSorting);

}  // namespace game
