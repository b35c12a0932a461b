// Fireworks: three rockets in a paper tube.
#pragma once

#include "engine/routine.h"
#include "items/layered_item.h"

namespace game {

// A paper tube with fireworks. The first hit removes the paper. The second launches the rockets, which fly to
// the pieces that need a hit most (FireworksController).
class FireworksItem : public LayeredItem {
 public:
  FireworksItem() { LayerCount = 2; }
  void Describe(engine::Fields& fields) override;

  ItemType GetItemType() const override { return ItemType::Fireworks; }
  int GetScore() const override { return 0; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  bool CanCastShadow() const override { return true; }
  bool CanFall() const override { return !_isDestroyed; }
  // The first hit removes the paper around the fireworks, the second launches the rockets. Always returns
  // false, so that the caller doesn't remove the piece: the fireworks remove themselves after the launch.
  bool TryExplode(bool forceSameFrame) override;
  void PlayExplodeAudio() override {}
  void PlayOnExplodeStartedAnimation() override {}
  FireworksPriority GetFireworksPriority() override;

  // State_0 is visible before the first hit, State_1 after it.
  engine::Link<engine::Node> State_0, State_1;

 protected:
  void StartTranformationToNewLayer() override;

 private:
  engine::Routine PrepareRockets();

  bool _isDestroyed = false;
};

}  // namespace game
