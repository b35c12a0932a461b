// The duck: it wants to come down.
#pragma once

#include <span>

#include "engine/ease.h"
#include "engine/routine.h"
#include "engine/tween.h"
#include "items/sprite_based_item.h"

namespace game {

// Nothing explodes it. Once it rests on the lowest cell of its column it is rescued: it bounces, and flies to
// its goal a little later.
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

  // Frees it of its bubble; the duck stays.
  void ExplodeByBlasterItem() override;
  bool CanBeCollectedWithAnimation() const override { return true; }
  CollectAnimation* GetCollectItem() override;
  void PlayOnExplodeStartedAnimation() override {}

 protected:
  // Whether nothing lies below it any more, and nothing over it.
  virtual bool CanBeRescued() const;
  // From the bounce to the flight, in seconds.
  virtual float RescueDelay() const;
  // Where its joy bursts out, from its place.
  virtual engine::Vec3 RescueOffset() const { return {0, 0, 0}; }
  // How far it is lifted over its neighbours while it bounces after a fall.
  virtual int LandingOrder() const { return 249; }

 private:
  // One step of a bounce: so high, in so many seconds, and lifted by that much.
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
