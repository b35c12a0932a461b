// Asks the player to rate the game, after some levels.
#pragma once

#include "map/map_animation.h"

namespace game {

// Only when the steps before had nothing to show.
class RateUsDialogAnimation : public MapAnimation {
 public:
  RateUsDialogAnimation(float delay, int highestLevel) : _delay(delay), _highestLevel(highestLevel) {}
  void Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) override;

 private:
  float _delay;
  int _highestLevel;  // that was won
};

}  // namespace game
