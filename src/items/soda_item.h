// The soda stands: bottles of several colours, or of one. They cover two by two cells.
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

// Each hit takes one bottle, and each bottle counts for the goal; the last one takes the stand with it. A
// group takes a bottle of its colour, everything else any bottle.
class SodaItem : public TwoByTwo<SpriteBasedItem> {
 public:
  // Four bottles or five.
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
  // Takes all bottles that are left.
  void ExplodeByBlasterItem() override;
  void PlayExplodeAudio() override { PlayAudio(1); }
  void PlayOnExplodeStartedAnimation() override;

  // Those that are left.
  std::vector<engine::Link<SodaBottle>> SodaBottles;
  // Where the stand bursts.
  engine::Link<engine::Node> ExplodePosition;
  // Shakes the stand.
  engine::Link<engine::Animator> CurrentAnimator;

 private:
  bool HasBottle(MatchType color) const;
  // The last bottle of that colour goes, and the others shake.
  void TakeBottle(MatchType color);

  HitSources _sources;
  bool _isRepeatedHit = false;
  MatchType _removedType = MatchType::None;  // what the next hit takes; None: any
};

// Four bottles of one colour. Only hits that take one earn points.
class ColoredSodaItem : public SodaItem {
 public:
  // Unknown colours are yellow.
  void Configure(const ItemDescription& description) override;
  bool CanGenerateScoreThisTurn() const override { return _canGenerateScoreThisTurn; }
  bool TryExplode(bool forceSameFrame) override;

 private:
  bool _canGenerateScoreThisTurn = true;
};

}  // namespace game
