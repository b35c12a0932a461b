// A wooden crate with one to three layers.
#pragma once

#include "items/layered_item.h"

namespace game {

// A crate that loses a layer whenever a group of cubes explodes next to it. It doesn't fall and can't be
// tapped.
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
  // Shows the picture for the remaining layers.
  void ShowLayers();
  // Name of the crate's picture, without the number of layers that ShowLayers appends.
  virtual std::string PictureName() const { return "items/crate_"; }
};

}  // namespace game
