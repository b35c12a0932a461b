// The combo of two or more bombs. Clears a square of seven by seven cells.
#pragma once

#include "items/bomb_item.h"
#include "items/combo_item.h"

namespace game {

// A combo of two or more bombs. It swells and trembles for a while, then explodes so violently that the
// panels shake.
class DoubleBombItem : public BombItem, public IComboItem {
 public:
  ItemType GetItemType() const override { return ItemType::DoubleBomb; }
  int GetScore() const override { return ComboMergeScores + 1000; }
  bool CanCastShadow() const override { return false; }
  // Does nothing: the combo is always drawn in front of the board.
  void ChangeSorting(Sorting sorting) override {}
  void OnExplodeSelf() override;
  engine::Routine ExplodeCells() override;

 protected:
  void PlayExplodeParticle() override;
};

}  // namespace game
