// Result of the last level, for the map.
#pragma once

namespace game {

struct LastLevel {
  bool MovedToNextLevel = false;  // the win moves the player on to the next level
  int StarCount = 0;

  void Won(int stars) {
    MovedToNextLevel = true;
    StarCount = stars;
  }
};

}  // namespace game
