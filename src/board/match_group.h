// A group of touching pieces that match.
#pragma once

#include <string>

#include "engine/fixed_list.h"
#include "levels/level_limits.h"
#include "levels/match_type.h"

namespace game {

enum class ItemType;
class Cell;
class DiscoBallItem;

using CellList = engine::FixedList<Cell*, size_t(MaxBoardSize) * MaxBoardSize>;

// A group of touching cubes of the same colour, or of touching special items. A snapshot for immediate use:
// later changes to the board don't update its fields.
class MatchGroup {
 public:
  // Creates a group that contains no cells yet. `clickedCell`: cell from which the search for the group
  // starts; its piece determines the colour.
  explicit MatchGroup(Cell* clickedCell);

  // Computes Size and all fields after it from AllCells. Called once, by the match finder.
  void Summarize();

  // All cells of the group in the order in which they were found, starting with ClickedCell.
  CellList AllCells;
  Cell* ClickedCell;
  // Colour of the cubes; None for special items.
  game::MatchType MatchType = game::MatchType::None;

  int Size = 0;
  // Total score of the pieces. The explosion of the group adds more points.
  int Score = 0;
  bool CanMatchExplode = false;         // two pieces or more
  bool CanGenerateSpecialItem = false;  // five or more
  // The special item that the group leaves behind, if CanGenerateSpecialItem.
  ItemType SpecialItemType{};
  // Whether the special items of the group merge into a combo, and the type of that combo.
  bool CanGenerateCombo = false;
  ItemType ComboType{};
  // Whether a piece of the group is falling or has just entered the board.
  bool AtLeastOneFalling = false;

  // Returns the first disco ball of the group, or null.
  DiscoBallItem* GetFirstDiscoBall() const;
  std::string ToString() const;
};

}  // namespace game
