// A flying saucer. Like a duck, it has to reach the bottom of the board, but it rises by one cell in each
// turn in which it doesn't fall.
#pragma once

#include <cstdint>

#include "items/item_abilities.h"
#include "items/sprite_based_item.h"

namespace engine {
class Animator;
}

namespace game {

class SwapAnimation;

// A flying saucer that can't be destroyed. It falls like other pieces. In each turn in which it doesn't fall,
// it rises by swapping places with the piece above it. When it reaches the lowest cell of its column, it
// flies to its goal.
class UfoItem : public SpriteBasedItem, public ITouchAware {
 public:
  void Describe(engine::Fields& fields) override;
  void OnItemCreated(Level& level) override;
  void OnFrame() override;
  void TouchOccured() override;
  void OnFallUpdated() override { _shouldMoveUp = false; }

  ItemType GetItemType() const override { return ItemType::Ufo; }
  int GetScore() const override { return 2500; }
  bool CanBeTapped() const override { return false; }
  bool CanBeExplodedBySpecialItem() const override { return false; }
  bool CanBeExplodedByBooster() const override { return false; }
  bool BoosterHammerCanBeUsed() const override { return false; }
  bool CanCastShadow() const override { return true; }
  FireworksPriority GetFireworksPriority() override { return FireworksPriority::NA; }
  void ChangeSorting(Sorting sorting) override;

  // A blaster only pops the bubble around the saucer.
  void ExplodeByBlasterItem() override;
  bool CanBeCollectedWithAnimation() const override { return true; }
  CollectAnimation* GetCollectItem() override;
  // Called instead of StartCollect if no goal needs the saucer. Removes it with a small explosion.
  void StartExplode() override;
  void PlayExplodeAudio() override {}
  void PlayOnExplodeStartedAnimation() override {}

  engine::Link<engine::Animator> CurrentAnimator;
  engine::Link<game::SwapAnimation> SwapAnimation;

 private:
  // Whether the saucer is in the lowest cell of its column and nothing covers it.
  bool CanBeRescued() const;
  bool IsReadyToRise() const;
  void Rise();

  int _lastTurnNo = 0;            // turn of the last tap
  uint64_t _lastExplodeTime = 0;  // frame of the last tap that had an effect
  bool _shouldMoveUp = false;
};

}  // namespace game
