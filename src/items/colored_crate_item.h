// The painted crate.
#pragma once

#include "items/crate_item.h"

namespace game {

// Only groups of its own colour take a layer.
class ColoredCrateItem : public CrateItem {
 public:
  // Unknown variants are blue.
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
