// A piñata, which only special items and boosters can burst.
#pragma once

#include "items/sprite_based_item.h"

namespace game {

class PinataItem : public SpriteBasedItem {
 public:
  ItemType GetItemType() const override { return ItemType::Pinata; }
  int GetScore() const override { return 1000; }
  bool CanCastShadow() const override { return true; }
  void PlayExplodeAudio() override { PlayAudio(0); }
  void PlayOnExplodeStartedAnimation() override { PlayParticle(0); }
};

}  // namespace game
