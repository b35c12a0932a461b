// A source and a target cell.
#pragma once

namespace game {

class Cell;

struct CellPairs {
  Cell* FromCell;
  Cell* ToCell;
};

}  // namespace game
