// The crowns of a crown rush, above a level button and on dialogs.
#pragma once

#include "engine/component.h"

namespace game {

// Sits beside the sprite that shows them.
class CrownDisplay : public engine::Component {
 public:
  // Shows that many, up to 3; 0 shows nothing.
  void PrepareCrown(int crownStage);
  // How many the player has, and had before the last level.
  static int GetCrownStage();
  static int GetPreviousCrownStage();
};

}  // namespace game
