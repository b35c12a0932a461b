// The fireworks: three rockets in a paper tube.
#pragma once

#include "engine/routine.h"
#include "items/layered_item.h"

namespace game {

// The first hit takes the paper off, the second one fires the rockets, which fly to whatever needs a hit most
// (FireworksController).
class FireworksItem : public LayeredItem {
 public:
  FireworksItem() { LayerCount = 2; }
  void Describe(engine::Fields& fields) override;

  ItemType GetItemType() const override { return ItemType::Fireworks; }
  int GetScore() const override { return 0; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  bool CanCastShadow() const override { return true; }
  bool CanFall() const override { return !_isDestroyed; }
  // Never gives way to a hit: it leaves when its rockets have left.
  bool TryExplode(bool forceSameFrame) override;
  void PlayExplodeAudio() override {}
  void PlayOnExplodeStartedAnimation() override {}
  FireworksPriority GetFireworksPriority() override;

  // What shows before and after the first hit.
  engine::Link<engine::Node> State_0, State_1;

 protected:
  void StartTranformationToNewLayer() override;

 private:
  engine::Routine PrepareRockets();

  bool _isDestroyed = false;
};

}  // namespace game
