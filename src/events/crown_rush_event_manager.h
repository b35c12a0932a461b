// Crowns for levels that are won in a row.
#pragma once

#include <vector>

#include "items/item_types.h"

namespace game {

struct CrownRushEventManager {
  // How many crowns the player wears, 0 to 3, and the special items that they bring into a level.
  static int CrownStage() { return 0; }
  // The stage before the last level.
  static int PreviousCrownStage() { return 0; }
  static std::vector<ItemType> SpecialItems() { return {}; }
  // Gives back the stage that the level being played put at stake.
  static void RestoreCrownStage() {}
};

}  // namespace game
