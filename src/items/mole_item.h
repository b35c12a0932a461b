// A mole that comes out of its burrow when hit, and hides again if it isn't hit soon afterwards.
#pragma once

#include "items/hiding_item.h"

namespace game {

// A mole in its burrow. The first hit brings the mole up, the second one removes it. The burrow doesn't fall.
class MoleItem : public HidingItem {
 public:
  void Describe(engine::Fields& fields) override;
  void OnItemCreated(Level& level) override;
  ItemType GetItemType() const override { return ItemType::Mole; }
  bool CanFall() const override { return false; }
  void ChangeSorting(Sorting sorting) override;
  void PlayOnExplodeStartedAnimation() override { PlayParticle(0); }

  // The mole and the front of its burrow. CurrentSpriteRenderer shows the rest of the burrow.
  engine::Link<engine::Node> MoleSortingGroup, BoardFrontSpriteRenderer;

 protected:
  void StartTranformationToNewLayer() override;
  void Hide() override;
};

}  // namespace game
