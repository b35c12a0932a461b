// The board of a level.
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

// A rectangle of at most 9 × 9 cells, holes included, and the entry of every tap and explosion. Belongs to
// its level.
class TessaryGrid {
 public:
  // The cells column by column from the left, each from below.
  TessaryGrid(std::vector<Cell*> cells, int width, int height);
  ~TessaryGrid();

  const int Width, Height;
  Level* CurrentLevel = nullptr;

  // The cell at a place, holes included; none outside the board.
  Cell* At(int x, int y) const {
    return x >= 0 && x < Width && y >= 0 && y < Height ? _cells[size_t(x * Height + y)] : nullptr;
  }
  // The next cell on that side, holes included; none for None, outside the board and for no source.
  Cell* GetCellWithDirection(const Cell* source, Direction direction) const;
  // All cells, and those that exist: column by column from the left, each from below.
  std::span<Cell* const> WalkOnAll() const { return _cells; }
  std::span<Cell* const> WalkOnExistings() const { return _existingCells; }

  // --- Groups ---

  // The group that a tap on the cell would act on; none when nothing stands there.
  std::optional<MatchGroup> GetMatch(Cell* cell) const;
  // Adds every group of the board to the list.
  void PopulateAllMatchesIntoList(std::vector<MatchGroup>& container) const;
  // No piece shows any more that the finger rests on it.
  void DisableHighlights() const;

  // --- Turns ---

  // A tap: costs a move and explodes the group or special item, or makes the piece wobble.
  void UserPerfomedTouchOnCell(Cell* cell);
  // The one way to explode what a cell holds. True when something gave way. `group` is the tapped group that
  // the cell belongs to: then the neighbours are hit too, and the score goes to the group.
  bool ExplodeCell(Cell* cell, MatchGroup* group = nullptr, bool forceSameFrame = false);
  // The developer's hammer: hits the cell, and costs nothing.
  void AdminClickTool(Item* item, Cell* cell);
  // Puts a piece that was set free into the cell; nothing happens for none.
  static void CreateSubItem(Item* subItem, Cell& cell);

 private:
  void TapCubes(Cell& cell, MatchGroup& group);
  void TapSpecialItem(Cell& cell, const Item& item, MatchGroup& group);
  void MergeIntoCombo(Cell& clicked, const MatchGroup& group);
  void ExplodeAlone(Item& item, Cell& cell);
  void ExplodeInGroup(Item& item, Cell& cell, MatchType sourceType, MatchGroup& group);
  void TakeAway(Item& item, Cell& cell);
  void MergeIntoSpecialItem(Item& item, Cell& cell, const MatchGroup& group);
  void CreateSpecialItem(Cell& cell, const MatchGroup& group);
  void HitNeighbours(Cell& cell, MatchType sourceType, MatchGroup& group);
  void HitNeighbour(Cell& cell, Item& item, MatchType sourceType, MatchGroup& group);

  std::vector<Cell*> _cells;
  std::vector<Cell*> _existingCells;
  std::unique_ptr<MatchFinder> _matchFinder;
};

}  // namespace game
