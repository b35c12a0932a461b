// The chest that a team fills together.
#pragma once

namespace game {

struct TeamChestEventManager {
  // The player won a level with so many stars.
  static void LevelWin(int stars) {}
};

}  // namespace game
