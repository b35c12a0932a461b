// Flies a cube to its new cell when the board is shuffled.
#pragma once

#include "board/sorting.h"

namespace game {

class Cell;
class Item;

// Flies the piece to its new cell, `target`. During the flight, the piece changes to the drawing order
// `targetSorting`. Falls and taps are blocked until it arrives.
void ShuffleWith(Item& item, Cell& target, Sorting targetSorting);

}  // namespace game
