// Asks the player to rate the game after certain levels.
#pragma once

#include "map/map_animation.h"

namespace game {

// Asks for a rating after certain levels, unless the previous step of the map's opening sequence has already
// shown a dialog or a tutorial.
class RateUsDialogAnimation : public MapAnimation {
 public:
  RateUsDialogAnimation(float delay, int highestLevel) : _delay(delay), _highestLevel(highestLevel) {}
  void Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) override;

 private:
  float _delay;
  int _highestLevel;  // highest level that the player has won
};

}  // namespace game
