// A crate in one of the cube colours.
#pragma once

#include "items/crate_item.h"

namespace game {

// A coloured crate. A group of cubes next to it removes a layer only if the colours match.
class ColoredCrateItem : public CrateItem {
 public:
  // Sets the colour and the number of layers. If the variant is unknown, the crate is blue.
  void Configure(const ItemDescription& description) override;
  ItemType GetItemType() const override { return ItemType::ColoredCrate; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override {
    return sourceType == _matchType;
  }
  void PlayOnExplodeStartedAnimation() override { PlayParticle(1, _matchType); }

 protected:
  void StartTranformationToNewLayer() override;
  std::string PictureName() const override;

 private:
  MatchType _matchType = MatchType::Blue;
};

}  // namespace game
