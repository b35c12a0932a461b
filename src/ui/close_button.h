// A button that closes its dialog, such as the cross in the corner.
#pragma once

#include "ui/sprite_button.h"

namespace game {

class CloseButton : public SpriteButton {
 public:
  void PerformAction() override;
};

}  // namespace game
