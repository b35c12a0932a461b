// The crowns of a crown rush, above a level button and on dialogs.
#pragma once

#include "engine/component.h"

namespace game {

// Shows the player's crowns in the sprite on the same node.
class CrownDisplay : public engine::Component {
 public:
  // Shows up to 3 crowns. Hides them if `crownStage` is 0.
  void PrepareCrown(int crownStage);
  // Return the player's current number of crowns, and the number before the last level.
  static int GetCrownStage();
  static int GetPreviousCrownStage();
};

}  // namespace game
