// The balloon in the colour of a cube.
#pragma once

#include "items/balloon_item.h"

namespace game {

// Only groups of its own colour make it burst, and disco balls pass it by.
class ColoredBalloonItem : public BalloonItem {
 public:
  // An unknown variant is logged, and stays yellow.
  void Configure(const ItemDescription& description) override;
  ItemType GetItemType() const override { return ItemType::ColoredBalloon; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override {
    return sourceType == _currentMatchType;
  }
  bool CanBeTapped() const override { return false; }
  bool CanBeEffectedByDiscoBall() const override { return false; }
  void PlayOnExplodeStartedAnimation() override { PlayParticle(0, _currentMatchType); }

 private:
  MatchType _currentMatchType = MatchType::Yellow;
};

}  // namespace game
