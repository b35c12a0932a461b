// Crowns for levels that are won in a row.
#pragma once

namespace game {

struct CrownRushEventManager {
  // Puts the stage at stake: who leaves the level now has lost it.
  static void LevelStarted() {}
  // Gives back the stage that the level being played put at stake.
  static void RestoreCrownStage() {}
};

}  // namespace game
