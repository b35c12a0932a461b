// The can toss: a stall with a pyramid of nine cans, which covers two by two cells.
#pragma once

#include <vector>

#include "items/item_abilities.h"
#include "items/sprite_based_item.h"
#include "items/two_by_two.h"

namespace engine {
class Animator;
}

namespace game {

class CanBox;

// Each hit on any of its cells knocks off one can, also several in one frame, and each can counts for the
// goal. The last one takes the stall with it. Without an open goal for cans nothing happens.
class CanTossItem : public TwoByTwo<SpriteBasedItem>, public ICanExplodeAtLeast2 {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  ItemType GetItemType() const override { return ItemType::CanToss; }
  int GetScore() const override { return 250; }
  int GetLayerCount() const override { return (_canCount + 1) / 2; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  bool CanGenerateScoreOnEachTryExplode() const override { return true; }
  bool BoosterHammerCanBeUsed() const override;
  bool TryExplode(bool forceSameFrame) override;
  // Takes all cans that are left.
  void ExplodeByBlasterItem() override;
  void PlayExplodeAudio() override { PlayAudio(3); }
  void PlayOnExplodeStartedAnimation() override;

  // A bomb that reaches only one of its cells takes a second can.
  void MarkShouldExplodeAtLeast2() override { ++_bombExplodeCount; }
  void CheckIfExtraExplodeNeeded() override;

  // In the order in which they are knocked off.
  std::vector<engine::Link<CanBox>> Cans;
  // Where the stall bursts.
  engine::Link<engine::Node> ExplodePosition;
  // Shakes the stall.
  engine::Link<engine::Animator> CanTossAnimation;

 private:
  // The next can flies off.
  void KnockOff();
  void PlayCanSound();
  // The level isn't won while a can flies.
  void HoldWin();

  int _canCount = 0;          // that are left
  int _canSounds = 0;         // played so far: they take turns
  int _bombExplodeCount = 0;  // cells that the running blast covers
};

}  // namespace game
