// Tells how logging in or out has ended.
#pragma once

#include "map/map_animation.h"

namespace game {

class FacebookStatusAnimation : public MapAnimation {
 public:
  // The map opens: dialogs that came up by themselves in earlier visits don't count any more.
  FacebookStatusAnimation();
  void Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) override;
};

}  // namespace game
