// A light bulb: the first hit lights it, the second one breaks it.
#pragma once

#include "items/layered_item.h"

namespace game {

class LightBulbItem : public LayeredItem {
 public:
  LightBulbItem() { LayerCount = 2; }
  ItemType GetItemType() const override { return ItemType::LightBulb; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  bool CanCastShadow() const override { return true; }
  void ChangeSorting(Sorting sorting) override;
  void PlayExplodeAudio() override { PlayAudio(1); }
  void PlayOnExplodeStartedAnimation() override { PlayParticle(1); }

 protected:
  void StartTranformationToNewLayer() override;

 private:
  engine::Ref<ParticlePlayer> _light;
};

}  // namespace game
