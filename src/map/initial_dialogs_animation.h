// What a player is told or asked on the first visit of a run.
#pragma once

#include "map/map_animation.h"

namespace game {

// That every level is won; or else to rate the game.
class InitialDialogsAnimation : public MapAnimation {
 public:
  explicit InitialDialogsAnimation(int highestLevel) : _highestLevel(highestLevel) {}
  void Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) override;

 private:
  int _highestLevel;  // that was won
};

}  // namespace game
