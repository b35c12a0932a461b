// Tells that an earlier purchase has arrived after all.
#pragma once

#include "map/map_animation.h"

namespace game {

class PurchaseRetrySuccessAnimation : public MapAnimation {
 public:
  void Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) override;
};

}  // namespace game
