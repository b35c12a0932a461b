// The combo of a bomb and rockets. Clears three rows and three columns.
#pragma once

#include <array>
#include <vector>

#include "items/combo_item.h"
#include "items/special_item.h"

namespace game {

class RocketAndBombItem : public SpecialItem, public IComboItem {
 public:
  void Describe(engine::Fields& fields) override;
  ItemType GetItemType() const override { return ItemType::RocketAndBomb; }
  int GetScore() const override { return ComboMergeScores + 750; }
  // Does nothing: the combo is always drawn in front of the board.
  void ChangeSorting(Sorting sorting) override {}
  engine::Routine ExplodeCells() override;
  void AfterExplosion() override;

  // Three rocket heads for each direction, from left to right or from bottom to top.
  std::vector<engine::Link<engine::Node>> HeadsUp, HeadsDown, HeadsLeft, HeadsRight;
};

}  // namespace game
