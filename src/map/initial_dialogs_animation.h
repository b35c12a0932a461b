// The dialog that may open on the first visit to the map after the start of the game.
#pragma once

#include "map/map_animation.h"

namespace game {

// If the player has won all levels, tells them so. Otherwise, may ask them to rate the game.
class InitialDialogsAnimation : public MapAnimation {
 public:
  explicit InitialDialogsAnimation(int highestLevel) : _highestLevel(highestLevel) {}
  void Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) override;

 private:
  int _highestLevel;  // highest level that the player has won
};

}  // namespace game
