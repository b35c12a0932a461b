// An oyster that opens when hit, and closes again if it isn't hit soon afterwards.
#pragma once

#include "items/hiding_item.h"

namespace game {

// An oyster. The first hit opens it, the second one takes the pearl.
class OysterItem : public HidingItem {
 public:
  ItemType GetItemType() const override { return ItemType::Oyster; }
  // A group counts as one hit, even if several of its cubes are next to the oyster. All other hits always
  // count.
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override;
  bool TryExplode(bool forceSameFrame) override { return HidingItem::TryExplode(true); }
  bool CanCastShadow() const override { return true; }
  void PlayExplodeAudio() override;
  void PlayOnExplodeStartedAnimation() override { PlayParticle(2); }

 protected:
  void StartTranformationToNewLayer() override;
  void Hide() override;
  // Draws the oyster in front of the pieces around it, because its open lid covers them.
  Sorting GetFrontSorting() const override { return GetTopmostSorting(); }
};

}  // namespace game
