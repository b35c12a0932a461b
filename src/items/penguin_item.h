// A penguin in a block of ice.
#pragma once

#include "items/layered_item.h"

namespace game {

// A penguin in ice. Three hits crack the ice, and the fourth frees the penguin.
class PenguinItem : public LayeredItem {
 public:
  PenguinItem() { LayerCount = 4; }
  ItemType GetItemType() const override { return ItemType::Penguin; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  bool CanBeCollectedWithAnimation() const override { return true; }
  CollectAnimation* GetCollectItem() override;
  void PlayExplodeAudio() override { PlayAudio(2); }
  void PlayOnExplodeStartedAnimation() override { PlayParticle(3); }

 protected:
  void StartTranformationToNewLayer() override;
};

}  // namespace game
