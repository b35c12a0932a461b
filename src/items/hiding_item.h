// Base class of oysters and moles, which come out when hit and then hide again.
#pragma once

#include "items/item_abilities.h"
#include "items/transforming_item.h"

namespace game {

// A piece that comes out at the first hit. If the second hit doesn't follow in the same move or the next one,
// the piece hides again.
class HidingItem : public TransformingItem, public IExplodeAware {
 public:
  bool TryExplode(bool forceSameFrame) override;
  void ExplosionOccured(int movesLeft) override;

 protected:
  virtual void Hide() = 0;

 private:
  int _latestTriggeredMove = -1;  // number of moves left at the last hit
};

}  // namespace game
