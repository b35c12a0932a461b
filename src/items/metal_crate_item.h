// The tin chest.
#pragma once

#include "items/sprite_based_item.h"

namespace game {

// Groups beside it do nothing. The first special item or booster that reaches it breaks it.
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
