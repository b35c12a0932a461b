// Jelly, which spreads over the board until it is cleared.
#pragma once

#include "items/sprite_based_item.h"

namespace engine {
class Animator;
}

namespace game {

class JellyAnimatorWaiter;

// A jelly, registered with the level's JellyManager. The manager decides which jelly spreads in a move, and
// to which cell.
class JellyItem : public SpriteBasedItem {
 public:
  void Describe(engine::Fields& fields) override;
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

  // Spreads to the cell. A new jelly replaces the piece that was there.
  void PlayJellySpread(Cell& target);
  // Ends the spreading animation and shows the new jelly. Also called if the old or the new jelly is removed
  // early.
  void AnimationEnded();

  // Node at whose position the jelly's spreading animation plays.
  engine::Link<engine::Node> JellyAnimationOwner;

 private:
  void StartSpreadAnimation(int direction, int order);
  void HideUntilComplete(JellyItem& parent);

  engine::Ref<JellyAnimatorWaiter> _spreadAnimation;
  engine::Ref<Item> _replacedItem;
  engine::Ref<JellyItem> _newJelly, _parentJelly;
};

// The animation of a spreading jelly. Comes from a pool.
class JellyAnimatorWaiter : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Shows the jelly spreading to a neighbouring cell. `direction`: 1 for left, 2 for up, 3 for right, 4 for
  // down; `order`: drawing order while the animation is visible.
  void Play(JellyItem& master, int direction, int order);
  void Stop();

  engine::Link<engine::Animator> SpreadAnimator;
  engine::Link<engine::Node> SpreadingSprite;

 private:
  engine::Ref<JellyItem> _masterJelly;
  int _visibleOrder = 0;  // drawing order while the animation is visible
};

}  // namespace game
