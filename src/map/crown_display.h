// The crowns of a crown rush, above a level button and on dialogs.
#pragma once

#include "engine/component.h"

namespace game {

// Shows the player's crowns in the sprite on the same node.
class CrownDisplay : public engine::Component {
 public:
  // Shows up to 3 crowns, or nothing at 0.
  void PrepareCrown(int crownStage);
  // Return how many crowns the player has now, and had before the last level.
  static int GetCrownStage();
  static int GetPreviousCrownStage();
};

}  // namespace game
