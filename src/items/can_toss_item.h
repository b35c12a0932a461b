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

// A stall with cans. Each hit on any of its cells knocks off one can, even if there are several hits in one
// frame. Each can counts towards the goal. The stall disappears with the last can. If no goal needs cans,
// hits do nothing.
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
  // Knocks all remaining cans off the stall.
  void ExplodeByBlasterItem() override;
  void PlayExplodeAudio() override { PlayAudio(3); }
  void PlayOnExplodeStartedAnimation() override;

  // Make a bomb knock off at least two cans, even if it hits only one cell of the stall.
  void MarkShouldExplodeAtLeast2() override { ++_bombExplodeCount; }
  void CheckIfExtraExplodeNeeded() override;

  // The cans, in the order in which they are knocked off.
  std::vector<engine::Link<CanBox>> Cans;
  // Place of the effect that plays when the stall disappears.
  engine::Link<engine::Node> ExplodePosition;
  // Shakes the stall with the cans.
  engine::Link<engine::Animator> CanTossAnimation;

 private:
  void KnockOffNextCan();
  void PlayCanSound();
  // Delays the win while a can is flying.
  void DelayWin();

  int _canCount = 0;          // cans left
  int _playedSoundCount = 0;  // sounds played so far, to cycle through the sounds
  int _bombExplodeCount = 0;  // cells hit by the current blast
};

}  // namespace game
