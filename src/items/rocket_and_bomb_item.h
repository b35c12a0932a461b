// What a bomb and rockets become: clears three rows and three columns.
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
  // It lies over the whole board.
  void ChangeSorting(Sorting sorting) override {}
  engine::Routine ExplodeCells() override;
  void AfterExplosion() override;

  // Three for each direction: from the left, or from below.
  std::vector<engine::Link<engine::Node>> HeadsUp, HeadsDown, HeadsLeft, HeadsRight;
};

}  // namespace game
