// Soda stands, with bottles of several colours or of a single one. They cover two by two cells.
#pragma once

#include <vector>

#include "items/hit_sources.h"
#include "items/sprite_based_item.h"
#include "items/two_by_two.h"

namespace engine {
class Animator;
}

namespace game {

class SodaBottle;

// A stand with bottles. Each hit removes one bottle, which counts towards the goal. A group of cubes removes
// a bottle of its own colour, all other hits remove a random one. The stand disappears with the last bottle.
class SodaItem : public TwoByTwo<SpriteBasedItem> {
 public:
  // Sets up four or five bottles.
  void Configure(const ItemDescription& description) override;
  void Describe(engine::Fields& fields) override;
  ItemType GetItemType() const override { return ItemType::Soda; }
  int GetScore() const override { return 1000; }
  int GetLayerCount() const override { return int(SodaBottles.size()); }
  bool CanGenerateScoreOnEachTryExplode() const override { return true; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return HasBottle(sourceType); }
  void InformToBeExplodedByMatch(MatchType color) override;
  void InformToBeExplodedBySpecialItem(SpecialItem* source, Direction from) override;
  bool TryExplode(bool forceSameFrame) override;
  // Removes all bottles that are left.
  void ExplodeByBlasterItem() override;
  void PlayExplodeAudio() override { PlayAudio(1); }
  void PlayOnExplodeStartedAnimation() override;

  // The bottles that are left.
  std::vector<engine::Link<SodaBottle>> SodaBottles;
  // Place of the effect that plays when the stand disappears.
  engine::Link<engine::Node> ExplodePosition;
  // Shakes the stand with the bottles.
  engine::Link<engine::Animator> CurrentAnimator;

 private:
  bool HasBottle(MatchType color) const;
  // Removes the last bottle of this colour. There has to be one.
  void RemoveBottle(MatchType color);

  HitSources _sources;
  bool _isRepeatedHit = false;
  MatchType _removedType = MatchType::None;  // colour of the bottle that the next hit removes; None: any
};

// A stand with four bottles of one colour. Only hits that remove a bottle earn points.
class ColoredSodaItem : public SodaItem {
 public:
  // Sets the colour of the bottles. If the variant is unknown, they are yellow.
  void Configure(const ItemDescription& description) override;
  bool CanGenerateScoreThisTurn() const override { return _canGenerateScoreThisTurn; }
  bool TryExplode(bool forceSameFrame) override;

 private:
  bool _canGenerateScoreThisTurn = true;
};

}  // namespace game
