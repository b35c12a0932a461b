// What a disco ball and rockets become.
#pragma once

#include <vector>

#include "items/combo_item.h"
#include "items/disco_ball_item.h"

namespace game {

// Its rays turn the pieces of its colour into rockets, which then go off one after another. The combo with a
// bomb derives from it.
class DiscoBallAndRocketItem : public DiscoBallItem, public IComboItem {
 public:
  ItemType GetItemType() const override { return ItemType::DiscoBallAndRocket; }
  int GetScore() const override { return ComboMergeScores + 1250; }
  bool CanRaiseScore() const override { return true; }
  bool CanCastShadow() const override { return false; }
  bool ShouldBlockFalls() const override { return false; }
  bool ShouldRejectFallInside() const override { return false; }
  // It lies over the whole board.
  void ChangeSorting(Sorting sorting) override {}
  void AfterExplosion() override;

 protected:
  bool CanTake(const Item& found, const Item* aimedAt) const override;
  engine::Tween OnRayReached(Cell& cell, Item& item) override;
  engine::Routine DoDiscoExpldoes(std::vector<engine::Ref<Cell>> targets) override;
  // What a piece in that cell turns into; may be none.
  virtual SpecialItem* CreateSpecialItem(const Cell& cell);
  // From the end of one explosion to the next.
  virtual float Pause() const { return 0; }

 private:
  std::vector<engine::Ref<SpecialItem>> _changedItems;
};

}  // namespace game
