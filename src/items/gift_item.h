// A gift parcel with a snow globe inside.
#pragma once

#include "engine/per_run.h"
#include "items/transforming_item.h"

namespace game {

class SnowParticlePlayer;

// A gift parcel that stays in its cell. The first hit unwraps a snow globe, which can fall. The snow whirls
// up whenever the globe moves.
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
  // How many times the snow globes from all gifts have landed so far. Used to cycle through the bounce clips.
  static inline engine::PerRun<int> _bounceAnimationCount{0};
};

}  // namespace game
