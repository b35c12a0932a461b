// Flies a cube to its new cell when the board is shuffled.
#pragma once

#include "board/sorting.h"

namespace game {

class Cell;
class Item;

// Flies the piece to `target`, the cell that already holds it. During the flight, the piece changes to the
// drawing order of its new row. Falls and taps are blocked until it arrives.
void ShuffleWith(Item& item, Cell& target, Sorting targetSorting);

}  // namespace game
