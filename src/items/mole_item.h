// The mole in its burrow.
#pragma once

#include "items/hiding_item.h"

namespace game {

// A hit brings it up, another one takes it. The burrow doesn't fall.
class MoleItem : public HidingItem {
 public:
  void Describe(engine::Fields& fields) override;
  void OnItemCreated(Level& level) override;
  ItemType GetItemType() const override { return ItemType::Mole; }
  bool CanFall() const override { return false; }
  void ChangeSorting(Sorting sorting) override;
  void PlayOnExplodeStartedAnimation() override { PlayParticle(0); }

  // The mole, and the near side of its burrow; the rest is the picture of the piece.
  engine::Link<engine::Node> MoleSortingGroup, BoardFrontSpriteRenderer;

 protected:
  void StartTranformationToNewLayer() override;
  void Hide() override;
};

}  // namespace game
