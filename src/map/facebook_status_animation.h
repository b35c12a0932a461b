// Tells how logging in or out has ended.
#pragma once

#include "map/map_animation.h"

namespace game {

class FacebookStatusAnimation : public MapAnimation {
 public:
  void Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) override;
};

}  // namespace game
