// Crowns for levels that are won in a row.
#pragma once

namespace game {

struct CrownRushEventManager {
  // Gives back the stage that the level being played put at stake.
  static void RestoreCrownStage() {}
};

}  // namespace game
