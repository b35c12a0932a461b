// Tells the player that an earlier purchase has been completed after all.
#pragma once

#include "map/map_animation.h"

namespace game {

class PurchaseRetrySuccessAnimation : public MapAnimation {
 public:
  void Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) override;
};

}  // namespace game
