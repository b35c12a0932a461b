// Combo that turns cubes of one colour into rockets.
#pragma once

#include <vector>

#include "items/combo_item.h"
#include "items/disco_ball_item.h"

namespace game {

// The combo of a disco ball and one or more rockets. Its rays turn cubes of the disco ball's colour into
// rockets, which then explode one after another. The combo with bombs derives from this class.
class DiscoBallAndRocketItem : public DiscoBallItem, public IComboItem {
 public:
  ItemType GetItemType() const override { return ItemType::DiscoBallAndRocket; }
  int GetScore() const override { return ComboMergeScores + 1250; }
  bool CanRaiseScore() const override { return true; }
  bool CanCastShadow() const override { return false; }
  // Pieces can fall again one frame before the combo explodes. If it fell under ivy, it wouldn't explode.
  bool CanFall() const override { return false; }
  bool ShouldBlockFalls() const override { return false; }
  bool ShouldRejectFallInside() const override { return false; }
  // Does nothing: the combo is always drawn in front of the board.
  void ChangeSorting(Sorting sorting) override {}
  void AfterExplosion() override;

 protected:
  bool CanAffect(const Item& currentItem, const Item* originalItem) const override;
  engine::Tween OnRayReached(Cell& cell, Item& item) override;
  engine::Routine DoDiscoExpldoes(std::vector<engine::Ref<Cell>> targets) override;
  // Creates the special item that replaces the piece in this cell. May return null.
  virtual SpecialItem* CreateSpecialItem(const Cell& cell);
  // Pause between two explosions, in seconds.
  virtual float Pause() const { return 0; }

 private:
  std::vector<engine::Ref<SpecialItem>> _changedItems;
};

}  // namespace game
