// A potion that changes its colour after every move.
#pragma once

#include "engine/tween.h"
#include "items/item_abilities.h"
#include "items/sprite_based_item.h"
#include "levels/match_type.h"

namespace engine {
class Animator;
class Sprite;
}  // namespace engine

namespace game {

// A potion that cycles through the potion colours of the level (Level::GetNextMatchType). A group of cubes
// next to it breaks it only if the colours match; special items and boosters always break it.
class PotionItem : public SpriteBasedItem, public IExplodeAware {
 public:
  void Describe(engine::Fields& fields) override;
  void Configure(const ItemDescription& description) override;
  void OnItemCreated(Level& level) override;
  void ExplosionOccured(int movesLeft) override;
  void OnFallEnded() override;

  ItemType GetItemType() const override { return ItemType::Potion; }
  int GetScore() const override { return 500; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override {
    return IsColor(_matchType) && sourceType == _matchType;
  }
  bool CanCastShadow() const override { return true; }
  void PlayExplodeAudio() override { PlayAudio(3); }
  void PlayOnExplodeStartedAnimation() override { PlayParticle(1, _matchType); }

  engine::Link<engine::Animator> CurrentAnimator;
  // The liquid and its surface, followed by the same parts in the next colour, which fade in on top.
  engine::Link<engine::Sprite> InnerSpriteRenderer, SurfaceSpriteRenderer;
  engine::Link<engine::Sprite> InnerNextSpriteRenderer, SurfaceNextSpriteRenderer;

 private:
  void ShowColor();
  void PlayTransformAnimation();

  MatchType _matchType = MatchType::None;
  int _currentIndex = 0;  // index of the current colour in the level's cycle
  engine::Tween _transformSequence;
};

}  // namespace game
