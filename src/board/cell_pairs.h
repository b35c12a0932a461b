// A way from one cell to another.
#pragma once

namespace game {

class Cell;

struct CellPairs {
  Cell* FromCell;
  Cell* ToCell;
};

}  // namespace game
