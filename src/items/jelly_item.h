// Jelly: it grows over the board until somebody clears it.
#pragma once

#include "items/sprite_based_item.h"

namespace engine {
class Animator;
}

namespace game {

class JellyAnimatorWaiter;

// Joins the level's jelly manager when it is created, and leaves it before it is removed. The manager tells
// one in each move where to grow.
class JellyItem : public SpriteBasedItem {
 public:
  void Describe(engine::Fields& fields) override;
  void AfterPoolInit() override;
  void OnItemCreated(Level& level) override;
  void OnBeforeRemove() override;

  ItemType GetItemType() const override { return ItemType::Jelly; }
  int GetScore() const override { return 500; }
  bool CanFall() const override { return false; }
  bool CanShadowDrop() const override { return true; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  bool TryExplode(bool forceSameFrame) override;
  void ReactToUpperFall() override;
  void PlayExplodeAudio() override { PlayAudio(1); }
  void PlayOnExplodeStartedAnimation() override { PlayParticle(3); }

  // Grows into the cell, which takes a new jelly; what stood there is swallowed.
  void PlayJellySpread(Cell& target);
  // The new jelly stands by itself. Also when one of both goes earlier.
  void AnimationEnded();

  // Where the picture of the growth is placed.
  engine::Link<engine::Node> JellyAnimationOwner;

 private:
  void HideUntilGrown(JellyItem& parent);

  engine::Ref<JellyAnimatorWaiter> _jellyAnimatorWaiter;
  engine::Ref<Item> _swallowed;
  engine::Ref<JellyItem> _newJelly, _spreadBy;
};

// The picture of a jelly that grows. Comes from a pool.
class JellyAnimatorWaiter : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // 1 to the left, 2 up, 3 to the right, 4 down. It is drawn at that order, once it can be seen.
  void Play(JellyItem& master, int direction, int order);
  void Stop();

  engine::Link<engine::Animator> SpreadAnimator;
  engine::Link<engine::Node> SpreadingSprite;

 private:
  engine::Ref<JellyItem> _masterJelly;
  int _displaySortNo = 0;
};

}  // namespace game
