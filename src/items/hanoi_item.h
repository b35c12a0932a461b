// A tower of four rings.
#pragma once

#include "items/layered_item.h"

namespace engine {
class Animator;
}

namespace game {

// A tower of rings that loses the top ring each time it is hit. It doesn't fall. Its clips are named after
// the number of rings before and after a hit, such as "HanoiTransform4-3". Two more versions of each clip end
// in "vers2" and "vers3".
class HanoiItem : public LayeredItem {
 public:
  HanoiItem() { LayerCount = 4; }
  void Describe(engine::Fields& fields) override;
  ItemType GetItemType() const override { return ItemType::Hanoi; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  bool CanFall() const override { return false; }
  bool CanBeTapped() const override { return false; }
  bool CanShadowDrop() const override { return true; }
  void PlayExplodeAudio() override { PlayAudio(1); }
  void PlayOnExplodeStartedAnimation() override { PlayParticle(3); }

  engine::Link<engine::Animator> CurrentAnimator;

 protected:
  void StartTranformationToNewLayer() override;

 private:
  int _transformSequenceId = -1;  // version of the clips for this tower; -1 until the first hit
};

}  // namespace game
