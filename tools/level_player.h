// Plays a level as somebody does who looks at the board but doesn't think ahead.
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

  // Where to tap next, or none when nothing can be done.
  Cell* ChooseCell(const Level& level);

  // The cells that a special item hits, from its own: so many rows and columns to both sides, or a square.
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

  // What a hit on each cell is worth just now.
  std::array<double, size_t(MaxBoardSize) * MaxBoardSize> _worth{};
  std::minstd_rand _mood;
};

}  // namespace game
