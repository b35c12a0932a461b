// A cage around another piece.
#pragma once

#include "items/covering_item.h"
#include "items/item_abilities.h"

namespace game {

// A cage that is empty or contains another piece. The first hit breaks the cage and releases the piece
// without hitting it. Only a blaster hits both.
class CageItem : public CoveringItem, public IHoldsItem {
 public:
  void SetInnerItem(Item& item) override;
  Item* GetSubItem() const override { return _innerItem.Get(); }
  Item* ExtractSubItem() override;

  ItemType GetItemType() const override { return ItemType::Cage; }
  int GetScore() const override { return 0; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  bool CanFall() const override { return false; }
  bool CanBeTapped() const override { return false; }
  bool CanBeInsideBubble() const override { return false; }
  bool CanShadowDrop() const override { return true; }
  void ChangeSorting(Sorting sorting) override;
  void UpdateView() override;
  // Breaks the cage and hits the piece inside.
  void ExplodeByBlasterItem() override;
  void PlayExplodeAudio() override { PlayAudio(0); }
  void PlayOnExplodeStartedAnimation() override { PlayParticle(0); }

 private:
  engine::Ref<Item> _innerItem;
};

}  // namespace game
