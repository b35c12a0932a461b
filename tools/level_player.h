// Plays a level like a person who looks at the board but doesn't think ahead.
#pragma once

#include <array>
#include <random>

#include "board/match_group.h"

namespace game {

class Level;
class TessaryGrid;

class LevelPlayer {
 public:
  explicit LevelPlayer(unsigned seed) : _random(seed) {}

  // Returns the cell to tap next, or null if no move is possible.
  Cell* ChooseCell(const Level& level);

  // The cells that a special item hits: all rows and columns within this distance of its own cell, or a
  // square that extends this far in each direction. -1 means none.
  struct HitArea {
    int Rows = -1, Columns = -1, Square = -1;
    bool Contains(int x, int y) const;
  };

 private:
  void RateCells(const Level& level);
  void AddWorth(Cell& cell, double worth);
  double& Worth(const Cell& cell);
  double WorthOfTap(const MatchGroup& group);
  double WorthOfCubes(const MatchGroup& group);
  double WorthOfNewItem(const MatchGroup& group);
  double WorthOfArea(const Cell& from, HitArea area);
  double WorthOfColor(const TessaryGrid& grid, MatchType color);

  // Current value of a hit on each cell.
  std::array<double, size_t(MaxBoardSize) * MaxBoardSize> _worth{};
  std::minstd_rand _random;
};

}  // namespace game
