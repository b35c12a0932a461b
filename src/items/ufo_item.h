// The saucer: it wants to come down, too, but rises.
#pragma once

#include <cstdint>

#include "items/item_abilities.h"
#include "items/sprite_based_item.h"

namespace engine {
class Animator;
}

namespace game {

class SwapAnimation;

// Nothing explodes it. Once in each turn in which it doesn't fall it changes places with the piece above it.
// On the lowest cell of its column it flies to its goal.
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

  // Frees it of its bubble; the saucer stays.
  void ExplodeByBlasterItem() override;
  bool CanBeCollectedWithAnimation() const override { return true; }
  CollectAnimation* GetCollectItem() override;
  // It leaves without a flight when no goal wants it.
  void StartExplode() override;
  void PlayExplodeAudio() override {}
  void PlayOnExplodeStartedAnimation() override {}

  engine::Link<engine::Animator> CurrentAnimator;
  engine::Link<game::SwapAnimation> SwapAnimation;

 private:
  // It rests on the lowest cell, and nothing lies over it.
  bool CanBeRescued() const;
  bool CanRise() const;
  void Rise();

  int _lastTurnNo = 0;            // in which it was told to rise
  uint64_t _lastExplodeTime = 0;  // the frame of the last tap
  bool _shouldMoveUp = false;
};

}  // namespace game
