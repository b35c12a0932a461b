// The rings around a cell.
#pragma once

#include <array>
#include <vector>

namespace game {

class Cell;
class TessaryGrid;

using CellRings = std::array<std::vector<Cell*>, 10>;

// The cells of the board around a centre, holes included, in ten rings from the inside: the eight neighbours,
// then bands of growing distance. Rings that lie outside the board are empty.
CellRings GetCircles(const TessaryGrid& grid, const Cell& centerPoint);

}  // namespace game
