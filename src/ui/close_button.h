// The cross at the corner of a dialog.
#pragma once

#include "ui/sprite_button.h"

namespace game {

// Closes the dialog that it stands on.
class CloseButton : public SpriteButton {
 public:
  void PerformAction() override;
};

}  // namespace game
