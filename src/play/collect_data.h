// Positions of pieces that leave the board together.
#pragma once

#include <algorithm>
#include <array>
#include <limits>

#include "board/cell.h"
#include "board/match_group.h"

namespace game {

struct CollectData {
  std::array<int, MaxBoardSize> MinYForXs;  // the lowest row in each column
  const Cell *MostLeft = nullptr, *MostRight = nullptr;

  CollectData() { MinYForXs.fill(std::numeric_limits<int>::max()); }
  void Add(const Cell& cell) {
    if (!MostLeft || cell.X < MostLeft->X) MostLeft = &cell;
    if (!MostRight || cell.X > MostRight->X) MostRight = &cell;
    int& lowest = MinYForXs[size_t(cell.X)];
    lowest = std::min(lowest, cell.Y);
  }
  int MinY() const { return *std::ranges::min_element(MinYForXs); }
  // Whether the pieces on the left are nearer to the target and therefore leave first.
  bool StartFromLeft(engine::Vec3 target) const {
    return engine::Length(target - MostLeft->GetFrozenPosition()) <=
           engine::Length(target - MostRight->GetFrozenPosition());
  }
  // Returns the number of columns between the cell and the side that leaves first.
  int ColumnsBefore(const Cell& cell, bool fromLeft) const {
    return fromLeft ? cell.X - MostLeft->X : MostRight->X - cell.X;
  }
};

}  // namespace game
