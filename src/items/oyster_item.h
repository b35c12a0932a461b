// The oyster.
#pragma once

#include "items/hiding_item.h"

namespace game {

// A hit opens it, another one takes its pearl.
class OysterItem : public HidingItem {
 public:
  ItemType GetItemType() const override { return ItemType::Oyster; }
  // Groups beside it are one hit a frame; all else hits it each time.
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override;
  bool TryExplode(bool forceSameFrame) override { return HidingItem::TryExplode(true); }
  bool CanCastShadow() const override { return true; }
  void PlayExplodeAudio() override;
  void PlayOnExplodeStartedAnimation() override { PlayParticle(2); }

 protected:
  void StartTranformationToNewLayer() override;
  void Hide() override;
  // Its lid covers the pieces around it.
  Sorting GetFrontSorting() const override { return InFrontOfAll(); }
};

}  // namespace game
