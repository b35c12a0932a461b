// Shows the booster that the last win has unlocked.
#pragma once

#include "map/map_animation.h"

namespace game {

class BoosterUnlockAnimation : public MapAnimation {
 public:
  // `delay`: seconds before the dialog opens.
  explicit BoosterUnlockAnimation(float delay) : _delay(delay) {}
  void Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) override;

 private:
  float _delay;
};

}  // namespace game
