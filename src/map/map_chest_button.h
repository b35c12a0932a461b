// The button of a chest on the map. An open chest has its own animation and doesn't shrink when pressed.
#pragma once

#include "ui/event_based_sprite_button.h"

namespace game {

class MapChestButton : public EventBasedSpriteButton {
 public:
  bool CanBeAnimated = true;

  void ButtonDown() override {
    if (CanBeAnimated) EventBasedSpriteButton::ButtonDown();
  }
};

}  // namespace game
