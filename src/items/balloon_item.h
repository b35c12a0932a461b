// The balloon.
#pragma once

#include "items/sprite_based_item.h"

namespace game {

// Any group beside it makes it burst.
class BalloonItem : public SpriteBasedItem {
 public:
  ItemType GetItemType() const override { return ItemType::Balloon; }
  int GetScore() const override { return 500; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  bool CanCastShadow() const override { return true; }
  // It wobbles.
  void ReactToUpperFall() override;
  void BringToFront() override { ChangeSorting(GetSorting().Above(120)); }
  void SendToBack() override { OnCellChanged(); }
  void PlayExplodeAudio() override;
  void PlayOnExplodeStartedAnimation() override { PlayParticle(0); }
};

}  // namespace game
