// A watermelon with three layers.
#pragma once

#include "items/layered_item.h"

namespace engine {
class Animator;
}

namespace game {

// A watermelon. Its animation clips are named after the number of layers before and after a hit, such as
// "Watermelon3-2".
class WatermelonItem : public LayeredItem {
 public:
  WatermelonItem() { LayerCount = 3; }
  void Describe(engine::Fields& fields) override;
  ItemType GetItemType() const override { return ItemType::WaterMelon; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  bool CanCastShadow() const override { return true; }
  void PlayExplodeAudio() override { PlayAudio(1); }
  void PlayOnExplodeStartedAnimation() override { PlayParticle(2); }

  engine::Link<engine::Animator> CurrentAnimator;

 protected:
  void StartTranformationToNewLayer() override;
};

}  // namespace game
