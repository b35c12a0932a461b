// Rings of cells around a cell.
#pragma once

#include <array>
#include <vector>

namespace game {

class Cell;
class TessaryGrid;

using CellRings = std::array<std::vector<Cell*>, 10>;

// Returns the cells around a centre, including holes, in ten rings from the inside out: first the eight
// neighbours, then bands of increasing distance. Rings outside the board are empty.
CellRings GetCircles(const TessaryGrid& grid, const Cell& centerPoint);

}  // namespace game
