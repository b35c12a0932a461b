// The combo of two or more rockets. Clears its row and its column.
#pragma once

#include <vector>

#include "items/combo_item.h"
#include "items/special_item.h"

namespace game {

class DoubleRocketItem : public SpecialItem, public IComboItem {
 public:
  void Describe(engine::Fields& fields) override;
  ItemType GetItemType() const override { return ItemType::DoubleRocket; }
  int GetScore() const override { return ComboMergeScores + 500; }
  bool ShouldRejectFallInside() const override { return false; }
  // Does nothing: the combo is always drawn in front of the board.
  void ChangeSorting(Sorting sorting) override {}
  void OnExplodeSelf() override;
  engine::Routine ExplodeCells() override;
  void AfterExplosion() override;

  engine::Link<engine::Node> HeadUp, HeadDown, HeadLeft, HeadRight;
};

}  // namespace game
