// The parcel with a snow globe in it.
#pragma once

#include "engine/per_run.h"
#include "items/transforming_item.h"

namespace game {

class SnowParticlePlayer;

// The parcel stays in its cell. The first hit unwraps the globe, which falls; its snow whirls up whenever it
// is moved.
class GiftItem : public TransformingItem {
 public:
  void Describe(engine::Fields& fields) override;
  void OnItemCreated(Level& level) override;
  ItemType GetItemType() const override { return ItemType::Gift; }
  bool CanFall() const override { return IsTransformed(); }
  bool CanShadowDrop() const override { return true; }
  void OnFallEnded() override;
  void PlayWrongMove() override;

  engine::Link<SnowParticlePlayer> CurrentSnowParticlePlayer;

 protected:
  void StartTranformationToNewLayer() override;

 private:
  // Landings of all gifts: they take turns in how they come to rest.
  static inline engine::PerRun<int> _bounceAnimationCount{0};
};

}  // namespace game
