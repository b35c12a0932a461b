#include "board/match_finder.h"

#include "board/cell.h"
#include "board/tessary_grid.h"
#include "items/item.h"
#include "items/special_item.h"

namespace game {
namespace {

bool CanJoinCombo(const Item& item) {
  return item.IsSpecialItem() && !static_cast<const SpecialItem&>(item).CanNotJoinToCombo;
}

}  // namespace

MatchFinder::MatchFinder(const TessaryGrid& grid) : _grid(grid) {}

bool MatchFinder::IsMarked(const Cell& cell) const { return _marks[size_t(cell.X * MaxBoardSize + cell.Y)]; }

// Marks the cell. Returns false if it was already marked.
bool MatchFinder::Mark(const Cell& cell) {
  return !std::exchange(_marks[size_t(cell.X * MaxBoardSize + cell.Y)], true);
}

// Returns the group of a tapped cube.
MatchGroup MatchFinder::GetSingleMatch(Cell& cell) {
  MatchGroup group(&cell);
  const Item* item = cell.CurrentItem();
  if (cell.HasItem() && item->CanBeMatchable() && !cell.HasCellItem() && !item->IsMoving()) {
    _marks.fill(false);
    Mark(cell);
    group.AllCells.push_back(&cell);
    FindSingleMatch(cell, group);
  }
  group.Summarize();
  return group;
}

// Adds the connected cubes of the group's colour, starting from the neighbours of `root`.
void MatchFinder::FindSingleMatch(Cell& root, MatchGroup& group) {
  for (Cell* cell : root.GetCachedNeigbours()) {
    if (!Mark(*cell) || !cell->HasItem() || cell->HasCellItem()) continue;
    const Item& item = *cell->CurrentItem();
    if (!item.CanBeMatchable() || item.GetMatchType() != group.MatchType || item.IsMoving()) continue;
    group.AllCells.push_back(cell);
    FindSingleMatch(*cell, group);
  }
}

// Returns the group of a tapped special item.
MatchGroup MatchFinder::GetComboMatch(Cell& cell) {
  MatchGroup group(&cell);
  if (cell.HasItem() && cell.CurrentItem()->IsSpecialItem() && !cell.HasCellItem()) {
    _marks.fill(false);
    Mark(cell);
    group.AllCells.push_back(&cell);
    FindComboMatch(cell, group);
  }
  group.Summarize();
  return group;
}

// Adds the connected special items, starting from the neighbours of `root`.
void MatchFinder::FindComboMatch(Cell& root, MatchGroup& group) {
  for (Cell* cell : root.GetCachedNeigbours()) {
    if (!Mark(*cell) || !cell->HasItem() || cell->HasCellItem()) continue;
    if (!cell->CurrentItem()->IsSpecialItem()) continue;
    group.AllCells.push_back(cell);
    FindComboMatch(*cell, group);
  }
}

void MatchFinder::PopulateAllMatches(std::vector<MatchGroup>& container) {
  _marks.fill(false);
  for (Cell* cell : _grid.WalkOnExistings())
    if (Mark(*cell)) container.push_back(GetMatch(*cell));
}

MatchGroup MatchFinder::GetMatch(Cell& cell) {
  MatchGroup group(&cell);
  group.AllCells.push_back(&cell);
  if (cell.HasItem() && !cell.HasCellItem()) {
    const Item& item = *cell.CurrentItem();
    if (item.CanBeMatchable() || CanJoinCombo(item)) FindMatch(cell, group);
  }
  group.Summarize();
  return group;
}

// Adds the connected pieces that match, starting from the neighbours of `root`.
void MatchFinder::FindMatch(Cell& root, MatchGroup& group) {
  for (Cell* cell : root.GetCachedNeigbours()) {
    if (IsMarked(*cell)) continue;
    const Item* item = cell->HasItem() && !cell->HasCellItem() ? cell->CurrentItem() : nullptr;
    const bool canJoin = item && (item->CanBeMatchable() || CanJoinCombo(*item));
    // A piece of another colour stays unmarked, so that it can start its own group later.
    if (canJoin && item->GetMatchType() != group.MatchType) continue;
    Mark(*cell);
    if (!canJoin) continue;
    group.AllCells.push_back(cell);
    FindMatch(*cell, group);
  }
}

}  // namespace game
