// Positions of pieces that are collected in the same frame.
#pragma once

#include <algorithm>
#include <array>
#include <limits>

#include "board/cell.h"
#include "board/match_group.h"

namespace game {

struct CollectData {
  std::array<int, MaxBoardSize> LowestRows;  // the lowest row in each column
  const Cell *Leftmost = nullptr, *Rightmost = nullptr;

  CollectData() { LowestRows.fill(std::numeric_limits<int>::max()); }
  void Add(const Cell& cell) {
    if (!Leftmost || cell.X < Leftmost->X) Leftmost = &cell;
    if (!Rightmost || cell.X > Rightmost->X) Rightmost = &cell;
    int& lowest = LowestRows[size_t(cell.X)];
    lowest = std::min(lowest, cell.Y);
  }
  int MinY() const { return *std::ranges::min_element(LowestRows); }
  // Whether the pieces on the left are nearer to the target and therefore leave first.
  bool StartFromLeft(engine::Vec3 target) const {
    return engine::Length(target - Leftmost->GetFrozenPosition()) <=
           engine::Length(target - Rightmost->GetFrozenPosition());
  }
  // Returns the number of columns between the cell and the leftmost piece or, if `fromLeft` is false, the
  // rightmost one.
  int ColumnsFromSide(const Cell& cell, bool fromLeft) const {
    return fromLeft ? cell.X - Leftmost->X : Rightmost->X - cell.X;
  }
};

}  // namespace game
