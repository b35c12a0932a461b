// The wooden crate, of one to three layers.
#pragma once

#include "items/layered_item.h"

namespace game {

// Any group beside it takes a layer. It neither falls nor answers to taps.
class CrateItem : public LayeredItem {
 public:
  void Configure(const ItemDescription& description) override;
  ItemType GetItemType() const override { return ItemType::Crate; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  bool CanFall() const override { return false; }
  bool CanBeTapped() const override { return false; }
  bool CanShadowDrop() const override { return true; }
  void PlayExplodeAudio() override { PlayAudio(0); }
  void PlayOnExplodeStartedAnimation() override { PlayParticle(1); }

 protected:
  void StartTranformationToNewLayer() override;
  // The picture of the layers that are left.
  void ShowLayers();
  // What that picture is called before the number of layers.
  virtual std::string PictureName() const { return "items/crate_"; }
};

}  // namespace game
