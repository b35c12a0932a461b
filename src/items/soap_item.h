// Soap, which bursts into bubbles.
#pragma once

#include "items/bubble_animation.h"
#include "items/sprite_based_item.h"

namespace game {

// A piece of soap. A single hit of any kind puts a bubble onto the soap's own cell and onto each cell around
// it that can take one. Each bubble raises the goal for bubbles by one.
class SoapItem : public SpriteBasedItem {
 public:
  ItemType GetItemType() const override { return ItemType::Soap; }
  int GetScore() const override { return 500; }
  bool CanCastShadow() const override { return true; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  bool CanGenerateScoreOnEachTryExplode() const override { return true; }
  bool CanGenerateScoreThisTurn() const override { return _hits == 1; }
  // Starts the explosion. Always returns false, so that the caller doesn't remove the piece: the soap removes
  // itself in the next frame.
  bool TryExplode(bool forceSameFrame) override;
  void PlayOnExplodeStartedAnimation() override;

 private:
  engine::Routine ExplodeNextFrame();
  void PlayBubbleAnimation(Cell& from);

  int _hits = 0;  // only the first hit counts
};

// A bubble that flies from the soap to its cell.
class SoapBubbleAnimation : public BubbleAnimation {
 public:
  void Prepare(Cell& to);
  engine::Tween ShowBubble(engine::Sprite& bubble) override;
};

}  // namespace game
