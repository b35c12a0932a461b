// The easter egg.
#pragma once

#include <vector>

#include "engine/math.h"
#include "items/transforming_item.h"

namespace game {

// White at first: a group beside it paints it in its own colour, a special item or a booster in one of the
// level's. Then only groups of that colour break it.
class EasterEggItem : public TransformingItem {
 public:
  void Describe(engine::Fields& fields) override;
  ItemType GetItemType() const override { return ItemType::EasterEgg; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override {
    return !IsTransformed() || sourceType == EffectiveType;
  }
  void InformToBeExplodedByMatch(MatchType color) override;
  void RemoveAllLayers() override;
  bool CanCastShadow() const override { return true; }
  void ChangeSorting(Sorting sorting) override;
  void PlayOnExplodeStartedAnimation() override { PlayParticle(1, EffectiveType); }

  // Its colour; None while it is white.
  MatchType EffectiveType = MatchType::None;

  engine::Link<engine::Sprite> BlurSpriteRenderer, EggLinesRenderer, EggLinesRenderer2;
  // In which it glows while it is painted, in the order of MatchType.
  std::vector<engine::Color> MainColors;

 protected:
  void StartTranformationToNewLayer() override;

 private:
  MatchType DrawColor() const;
  void PlayPaint();
};

}  // namespace game
