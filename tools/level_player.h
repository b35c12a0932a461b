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
  explicit LevelPlayer(unsigned seed) : _mood(seed) {}

  // Returns the cell to tap next, or null if no move is possible.
  Cell* ChooseCell(const Level& level);

  // The cells that a special item hits: all rows and columns within this distance of its own cell, or a
  // square that extends this far in each direction. -1 means none.
  struct Reach {
    int Rows = -1, Columns = -1, Square = -1;
    bool Has(int x, int y) const;
  };

 private:
  void Look(const Level& level);
  void Want(Cell& cell, double worth);
  double& Worth(const Cell& cell);
  double WorthOfTap(const MatchGroup& group);
  double WorthOfCubes(const MatchGroup& group);
  double WorthOfNewItem(const MatchGroup& group);
  double WorthOfReach(const Cell& from, Reach reach);
  double WorthOfColor(const TessaryGrid& grid, MatchType color);

  // Current value of a hit on each cell.
  std::array<double, size_t(MaxBoardSize) * MaxBoardSize> _worth{};
  std::minstd_rand _mood;
};

}  // namespace game
