// Tells the player that an earlier purchase has been completed after all.
#pragma once

#include "map/map_animation.h"

namespace game {

class PurchaseRetrySuccessAnimation : public MapAnimation {
 public:
  void Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) override;
};

}  // namespace game
