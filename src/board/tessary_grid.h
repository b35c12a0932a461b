// The board of a level: its cells, taps and explosions.
#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "board/match_group.h"
#include "levels/direction.h"

namespace game {

class Cell;
class Item;
class Level;
class MatchFinder;

// The board of a level: a rectangle of at most 9 × 9 cells, including holes. Handles taps and explosions.
// Owned by its level.
class TessaryGrid {
 public:
  // `cells`: column by column from the left, each from the bottom up.
  TessaryGrid(Level& level, std::vector<Cell*> cells, int width, int height);
  ~TessaryGrid();

  Level* const CurrentLevel;
  const int Width, Height;

  // Returns the cell at a position, which may be a hole; null outside the board.
  Cell* At(int x, int y) const {
    return x >= 0 && x < Width && y >= 0 && y < Height ? _cells[size_t(x * Height + y)] : nullptr;
  }
  // Returns the next cell in the given direction, which may be a hole. Returns null outside the board, if the
  // direction is None, or if `source` is null.
  Cell* GetCellWithDirection(const Cell* source, Direction direction) const;
  // Return all cells, or only those that aren't holes: column by column from the left, each from the bottom
  // up.
  std::span<Cell* const> WalkOnAll() const { return _cells; }
  std::span<Cell* const> WalkOnExistings() const { return _existingCells; }

  // --- Groups ---

  // Returns the group that a tap on the cell would act on; empty if the cell has no piece.
  std::optional<MatchGroup> GetMatch(Cell* cell) const;
  // Appends all groups of the board to `container`. Some have only one cell, such as a cube without a
  // neighbour of its colour.
  void PopulateAllMatchesIntoList(std::vector<MatchGroup>& container) const;
  // Removes the highlight of the group under the finger.
  void DisableHighlights() const;

  // --- Turns ---

  // Handles a tap: spends a move and explodes the group or special item, or makes the piece wobble if it
  // can't explode.
  void UserPerfomedTouchOnCell(Cell* cell);
  // Explodes the content of a cell. Nearly all explosions go through this function. Returns whether something
  // was destroyed. `group`: the cell's group, or null. If given, neighbouring pieces outside the group are
  // also hit, and their points are added to the group.
  bool ExplodeCell(Cell* cell, MatchGroup* group = nullptr, bool forceSameFrame = false);
  // Hits the cell like a hammer, but without using one up. For tests.
  void AdminClickTool(Item* item, Cell* cell);
  // Puts a piece that was inside another one into the cell. Does nothing for null.
  static void CreateSubItem(Item* subItem, Cell& cell);

 private:
  void TapCubes(Cell& cell, MatchGroup& group);
  void TapSpecialItem(Cell& cell, const Item& item, MatchGroup& group);
  void MergeIntoCombo(Cell& clicked, const MatchGroup& group);
  void RemoveDestroyed(Item& item, Cell& cell, MatchType sourceType, MatchGroup* group);
  void ExplodeSingle(Item& item, Cell& cell);
  void ExplodeInGroup(Item& item, Cell& cell, MatchType sourceType, MatchGroup& group);
  void RemoveFromBoard(Item& item, Cell& cell);
  void MergeIntoSpecialItem(Item& item, Cell& cell, const MatchGroup& group);
  void CreateSpecialItem(Cell& cell, const MatchGroup& group);
  void HitNeighbours(Cell& cell, MatchType sourceType, MatchGroup& group);
  void HitNeighbour(Cell& cell, Item& item, MatchType sourceType, MatchGroup& group);

  std::vector<Cell*> _cells;
  std::vector<Cell*> _existingCells;
  std::unique_ptr<MatchFinder> _matchFinder;
};

}  // namespace game
