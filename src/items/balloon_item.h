// A balloon that bursts when any group of cubes explodes next to it.
#pragma once

#include "items/sprite_based_item.h"

namespace game {

class BalloonItem : public SpriteBasedItem {
 public:
  ItemType GetItemType() const override { return ItemType::Balloon; }
  int GetScore() const override { return 500; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  bool CanCastShadow() const override { return true; }
  // Makes the balloon wobble.
  void ReactToUpperFall() override;
  void BringToFront() override { ChangeSorting(GetSorting().Above(120)); }
  void SendToBack() override { OnCellChanged(); }
  void PlayExplodeAudio() override;
  void PlayOnExplodeStartedAnimation() override { PlayParticle(0); }
};

}  // namespace game
