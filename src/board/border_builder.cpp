#include "board/border_builder.h"

#include <string>

#include "board/cell.h"
#include "board/tessary_grid.h"
#include "engine/format.h"
#include "engine/node.h"
#include "engine/sprite.h"

namespace game {
namespace {

constexpr int NoPicture = -1;
constexpr int CellPicture = 4;

// Positions in Cell::Borders, numbered like the keys of a numeric keypad.
enum Position : size_t {
  LowerLeft = 1,
  LowerEdge,
  LowerRight,
  LeftEdge,
  Middle,
  RightEdge,
  UpperLeft,
  UpperEdge,
  UpperRight
};

// Returns the border picture for a point where four cells meet. Each parameter says whether that cell exists.
// For an edge, where only two cells meet, pass each value twice.
int SelectCorner(bool rightTop, bool rightBottom, bool leftTop, bool leftBottom) {
  constexpr int pictures[16] = {NoPicture, 8, 2, 5, 6, 7, 9, 14, 0, 10, 1, 12, 3, 13, 11, CellPicture};
  return pictures[rightTop * 8 + rightBottom * 4 + leftTop * 2 + leftBottom];
}
int SelectLineGap(bool top, bool bottom) { return SelectCorner(top, bottom, top, bottom); }
int SelectColumnGap(bool left, bool right) { return SelectCorner(right, right, left, left); }

void FillBorderSpace(Cell& cell, Position position, int picture) {
  if (picture == NoPicture || position > cell.Borders.size() || !cell.Borders[position - 1]) return;
  engine::Sprite& border = *cell.Borders[position - 1];
  border.Picture = engine::Picture("board/border_" + std::to_string(picture));
  border.Host().SetActive(true);
}

// Removes the border pictures that the cell doesn't need.
void RemoveUnusedCells(Cell& cell) {
  for (auto& border : cell.Borders)
    if (border && !border->Host().ActiveSelf()) border->Host().Destroy();
}

}  // namespace

// Each cell draws itself, its lower and left edges, and its lower left corner. Cells in the last column and
// the top row also draw their outer edges.
void BorderBuilder::Build(TessaryGrid& grid) {
  const auto exists = [&](int x, int y) {
    const Cell* cell = grid.At(x, y);
    return cell && cell->Exists;
  };
  for (Cell* cell : grid.WalkOnAll()) {
    const int x = cell->X, y = cell->Y;
    const bool own = exists(x, y), below = exists(x, y - 1), left = exists(x - 1, y),
               belowLeft = exists(x - 1, y - 1);
    if (own) FillBorderSpace(*cell, Middle, CellPicture);
    FillBorderSpace(*cell, LowerEdge, SelectLineGap(own, below));
    FillBorderSpace(*cell, LeftEdge, SelectColumnGap(left, own));
    FillBorderSpace(*cell, LowerLeft, SelectCorner(own, below, left, belowLeft));
    const bool lastColumn = x == grid.Width - 1, topRow = y == grid.Height - 1;
    if (lastColumn) {
      FillBorderSpace(*cell, RightEdge, SelectColumnGap(own, false));
      FillBorderSpace(*cell, LowerRight, SelectCorner(false, false, own, below));
    }
    if (topRow) {
      FillBorderSpace(*cell, UpperEdge, SelectLineGap(false, own));
      FillBorderSpace(*cell, UpperLeft, SelectCorner(false, own, false, left));
    }
    if (lastColumn && topRow) FillBorderSpace(*cell, UpperRight, SelectCorner(false, false, false, own));
    RemoveUnusedCells(*cell);
  }
}

}  // namespace game
