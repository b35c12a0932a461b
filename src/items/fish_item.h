// A tin fish that blows bubbles.
#pragma once

#include "items/sprite_based_item.h"

namespace engine {
class Animator;
class Effect;
}  // namespace engine

namespace game {

// A tin fish that never breaks. Each hit makes it blow a bubble onto a free cell, until there are enough
// bubbles for the goal.
class FishItem : public SpriteBasedItem {
 public:
  void Describe(engine::Fields& fields) override;
  // Makes the fish face right or left.
  void Configure(const ItemDescription& description) override;
  void OnItemCreated(Level& level) override;
  int& IncomingFireworksRocketCount() override;
  ItemType GetItemType() const override { return ItemType::Fish; }
  int GetLayerCount() const override;
  bool CanFall() const override { return false; }
  bool IsPermanent() const override { return true; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  int GetScore() const override { return 0; }
  bool CanBeInsideBubble() const override { return false; }
  bool BoosterHammerCanBeUsed() const override { return GetLayerCount() > 0; }
  void ChangeSorting(Sorting sorting) override;
  bool TryExplode(bool forceSameFrame) override;
  void UpdateView() override;

  engine::Link<engine::Node> Container;
  engine::Link<engine::Animator> CurrentAnimator;
  engine::Link<engine::Effect> ThrowParticle;

 private:
  engine::Routine GenerateBubbles();
  void Throw(Cell& target);
  void Sleep();
  void OnThrowAnimationComplete();

  bool _facesLeft = false;
  bool _isSleeping = false;
  bool _isPlayingAnimation = false;
};

}  // namespace game
