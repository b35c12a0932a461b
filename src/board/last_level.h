// How the last level ended, for the map.
#pragma once

namespace game {

struct LastLevel {
  bool MovedToNextLevel = false;  // it was won
  int StarCount = 0;

  void Won(int stars) {
    MovedToNextLevel = true;
    StarCount = stars;
  }
};

}  // namespace game
