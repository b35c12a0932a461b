// Touching pieces that go together.
#pragma once

#include <string>

#include "engine/fixed_list.h"
#include "levels/match_type.h"

namespace game {

enum class ItemType;
class Cell;
class DiscoBallItem;

// Boards have at most this many columns and rows.
inline constexpr int MaxBoardSize = 9;
using CellList = engine::FixedList<Cell*, size_t(MaxBoardSize) * MaxBoardSize>;

// The cells of cubes of one colour, or of special items, that touch each other at their sides. What stands
// here is as it was when the group was found: it is meant for the moment, not to be kept.
class MatchGroup {
 public:
  // A group that starts from a cell, without any cells yet.
  explicit MatchGroup(Cell* clickedCell);

  // Fills in all that follows from the cells. The match finder calls it once.
  void Summarize();

  // In the order in which they were found, ClickedCell first.
  CellList AllCells;
  Cell* ClickedCell;
  // None for special items.
  game::MatchType MatchType = game::MatchType::None;

  int Size = 0;
  // The scores of the pieces, to which the explosion of the group adds.
  int Score = 0;
  bool CanMatchExplode = false;         // two pieces or more
  bool CanGenerateSpecialItem = false;  // five or more
  // What a group of that size leaves behind, if CanGenerateSpecialItem.
  ItemType SpecialItemType{};
  // Two special items or more, and what they become together.
  bool CanGenerateCombo = false;
  ItemType ComboType{};
  // One of the pieces falls, or has just come in.
  bool AtLeastOneFalling = false;

  // The first disco ball of the group, or none.
  DiscoBallItem* GetFirstDiscoBall() const;
  std::string ToString() const;
};

}  // namespace game
