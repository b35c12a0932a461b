// What oysters and moles share: they come out at a hit, and hide again.
#pragma once

#include "items/item_abilities.h"
#include "items/transforming_item.h"

namespace game {

// The second hit has to come in the same move or the next one: a move that ends without a hit hides it again.
class HidingItem : public TransformingItem, public IExplodeAware {
 public:
  void OnItemCreated(Level& level) override;
  bool TryExplode(bool forceSameFrame) override;
  void ExplosionOccured(int movesLeft) override;

 protected:
  virtual void Hide() = 0;

 private:
  int _latestTriggeredMove = -1;  // the moves that were left at its last hit
};

}  // namespace game
