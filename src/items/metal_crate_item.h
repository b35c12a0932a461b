// A metal crate that breaks at the first hit by a special item or booster. Groups of cubes don't affect it.
#pragma once

#include "items/sprite_based_item.h"

namespace game {

class MetalCrateItem : public SpriteBasedItem {
 public:
  ItemType GetItemType() const override { return ItemType::MetalCrate; }
  int GetScore() const override { return 1000; }
  bool CanFall() const override { return false; }
  bool CanShadowDrop() const override { return true; }
  void PlayExplodeAudio() override { PlayAudio(0); }
  void PlayOnExplodeStartedAnimation() override { PlayParticle(0); }
};

}  // namespace game
