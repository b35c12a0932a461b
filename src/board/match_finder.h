// Finds groups of matching pieces on a board.
#pragma once

#include <array>
#include <vector>

#include "board/match_group.h"

namespace game {

class TessaryGrid;

// Finds groups of touching pieces without allocating memory. Checks neighbours in the order left, up, right,
// down.
class MatchFinder {
 public:
  explicit MatchFinder(const TessaryGrid& grid);

  // Returns the group of a tapped cube: connected pieces of the same colour that are at rest and not covered.
  // Empty if the piece in the cell can't be matched.
  MatchGroup GetSingleMatch(Cell& cell);
  // Returns the group of a tapped special item: all special items connected to it, including falling ones.
  MatchGroup GetComboMatch(Cell& cell);
  // Adds every group on the board to `container`, including single pieces. Each cell belongs to at most one
  // group.
  void PopulateAllMatches(std::vector<MatchGroup>& container);

 private:
  bool IsMarked(const Cell& cell) const;
  bool Mark(const Cell& cell);
  void FindSingleMatch(Cell& root, MatchGroup& group);
  void FindComboMatch(Cell& root, MatchGroup& group);
  MatchGroup GetMatch(Cell& cell);
  void FindMatch(Cell& root, MatchGroup& group);

  const TessaryGrid& _grid;
  // Cells that the current search has visited.
  std::array<bool, size_t(MaxBoardSize) * MaxBoardSize> _marks{};
};

}  // namespace game
