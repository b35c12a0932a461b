// The cross in the corner of a dialog, which closes the dialog.
#pragma once

#include "ui/sprite_button.h"

namespace game {

class CloseButton : public SpriteButton {
 public:
  void PerformAction() override;
};

}  // namespace game
