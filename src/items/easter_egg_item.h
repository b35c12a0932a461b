// An Easter egg that has to be painted before it can be broken.
#pragma once

#include <vector>

#include "engine/math.h"
#include "items/transforming_item.h"

namespace game {

// An Easter egg. It is white at first. A group of cubes next to it paints it in the group's colour; a special
// item or booster paints it in a random colour of the level. After that, groups break it only if they have
// the same colour.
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

  // Colour of the egg; None while it is white.
  MatchType EffectiveType = MatchType::None;

  engine::Link<engine::Sprite> BlurSpriteRenderer, EggLinesRenderer, EggLinesRenderer2;
  // Colours of the glow while the egg is being painted, in the order of MatchType.
  std::vector<engine::Color> MainColors;

 protected:
  void StartTranformationToNewLayer() override;

 private:
  MatchType PickRandomColor() const;
  void PlayPaint();
};

}  // namespace game
