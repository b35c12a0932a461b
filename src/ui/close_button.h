// The cross in the corner of a dialog.
#pragma once

#include "ui/sprite_button.h"

namespace game {

// Closes its dialog.
class CloseButton : public SpriteButton {
 public:
  void PerformAction() override;
};

}  // namespace game
