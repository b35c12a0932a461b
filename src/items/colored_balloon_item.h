// A balloon in one of the cube colours.
#pragma once

#include "items/balloon_item.h"

namespace game {

// A coloured balloon. A group of cubes next to it bursts it only if the colours match. Disco balls don't
// target it.
class ColoredBalloonItem : public BalloonItem {
 public:
  // Sets the colour. If the variant is unknown, logs an error and leaves the balloon yellow.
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
