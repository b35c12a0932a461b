// A bird house that sends out birds.
#pragma once

#include "items/throwing_item.h"

namespace game {

// A bird house that sends a bird to the goal each time it is hit. When the last bird that the goal needs has
// taken off, all bird houses explode.
class BirdHouseItem : public ThrowingItem {
 public:
  void OnItemCreated(Level& level) override;
  ItemType GetItemType() const override { return ItemType::BirdHouse; }
  void PlayExplodeAudio() override { PlayAudio(1); }
  void PlayOnExplodeStartedAnimation() override { PlayParticle(1); }

  static void ClearAllBirdHouses();

 protected:
  ItemType GetThrownType() const override { return ItemType::Bird; }
  void Throw() override;
};

}  // namespace game
