// A duck that has to be brought down to the bottom of the board.
#pragma once

#include <span>

#include "engine/ease.h"
#include "engine/routine.h"
#include "engine/tween.h"
#include "items/sprite_based_item.h"

namespace game {

// A duck that can't be destroyed. When it rests in the lowest cell of its column, it is rescued: it bounces,
// then flies to its goal.
class DuckItem : public SpriteBasedItem {
 public:
  void Configure(const ItemDescription& description) override;
  void OnItemCreated(Level& level) override;
  void OnFrame() override;
  void OnFallEnded() override;

  ItemType GetItemType() const override { return ItemType::Duck; }
  int GetScore() const override { return 2500; }
  bool CanBeTapped() const override { return false; }
  bool CanBeExplodedBySpecialItem() const override { return false; }
  bool CanBeExplodedByBooster() const override { return false; }
  bool BoosterHammerCanBeUsed() const override { return false; }
  bool CanCastShadow() const override { return true; }
  FireworksPriority GetFireworksPriority() override { return FireworksPriority::NA; }

  // A blaster only pops the bubble around the duck.
  void ExplodeByBlasterItem() override;
  bool CanBeCollectedWithAnimation() const override { return true; }
  CollectAnimation* GetCollectItem() override;
  void PlayOnExplodeStartedAnimation() override {}

 protected:
  // Whether the duck is in the lowest cell of its column and nothing covers it.
  virtual bool CanBeRescued() const;
  // Returns how long a rescued duck bounces and waits before it flies to its goal, in seconds. If several
  // ducks are rescued at the same time, each waits a little longer than the previous one.
  virtual float NextRescueDelay() const;
  // Position of the rescue effect, relative to the duck.
  virtual engine::Vec3 RescueEffectOffset() const { return {0, 0, 0}; }
  // Added to the drawing order while the duck bounces after a fall.
  virtual int LandingSortingOffset() const { return 249; }

 private:
  // One step of a bounce. `YScale`: height relative to the normal height; `Jump`: how far the duck is lifted.
  struct Squash {
    float YScale, Seconds, Jump;
    engine::Ease Ease;
  };
  engine::Sequence Bounce(std::span<const Squash> steps);
  engine::Routine PlayDuckRescue();

  engine::Tween _bounce;
  bool _inExplodeState = false;
};

}  // namespace game
