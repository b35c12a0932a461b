// Finds the connected pieces that form a stone, a billboard or a wall.
#pragma once

#include <algorithm>
#include <vector>

#include "board/cell.h"
#include "board/tessary_grid.h"
#include "items/item.h"

namespace game {

// Returns the piece of class T in a cell, even if it is behind a wall or in a cage. Returns null if there is
// none.
template <class T>
T* PieceOn(const Cell* cell) {
  if (!cell || !cell->Exists || !cell->HasItem()) return nullptr;
  if (auto* piece = dynamic_cast<T*>(cell->CurrentItem())) return piece;
  return dynamic_cast<T*>(cell->CurrentItem()->GetSubItem());
}

template <class T>
struct PlacedPiece {
  T* Piece;
  Cell* PieceCell;
};

// Adds the piece in the cell and all horizontally or vertically connected pieces to `found`. Leaves out
// pieces for which `matches` returns false.
template <class T, class Predicate>
void FindConnectedPieces(Cell* cell, const Predicate& matches, std::vector<PlacedPiece<T>>& found) {
  T* piece = PieceOn<T>(cell);
  if (!piece || !matches(*piece) || std::ranges::count(found, piece, &PlacedPiece<T>::Piece)) return;
  found.push_back({piece, cell});
  for (Direction side : {Direction::Left, Direction::Right, Direction::Up, Direction::Down})
    FindConnectedPieces(cell->CurrentGrid->GetCellWithDirection(cell, side), matches, found);
}

}  // namespace game
