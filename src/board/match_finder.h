// Finds the groups on a board.
#pragma once

#include <array>
#include <vector>

#include "board/match_group.h"

namespace game {

class TessaryGrid;

// Searches allocate nothing. Neighbours are looked at in the order left, up, right, down.
class MatchFinder {
 public:
  explicit MatchFinder(const TessaryGrid& grid);

  // The group of a tapped cube: pieces of its colour that are at rest and not covered. Empty when the cell's
  // piece can't be matched.
  MatchGroup GetSingleMatch(Cell& cell);
  // The group of a tapped special item, falling ones included.
  MatchGroup GetComboMatch(Cell& cell);
  // Adds every group of the board, single pieces included. Each cell belongs to one group at most.
  void PopulateAllMatches(std::vector<MatchGroup>& container);

 private:
  using Marks = std::array<bool, size_t(MaxBoardSize) * MaxBoardSize>;
  static bool IsMarked(const Marks& marks, const Cell& cell);
  static bool Mark(Marks& marks, const Cell& cell);
  void FindSingleMatch(Cell& root, MatchGroup& group);
  void FindComboMatch(Cell& root, MatchGroup& group);
  MatchGroup GetMatch(Cell& cell);
  void FindMatch(Cell& root, MatchGroup& group);

  const TessaryGrid& _grid;
  Marks _visited{};                // of the listing
  Marks _visitedForSingleMatch{};  // of one search
};

}  // namespace game
