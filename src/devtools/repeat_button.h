// A button that goes on clicking while it is held.
#pragma once

#include "engine/routine.h"
#include "ui/event_based_sprite_button.h"

namespace game {

// Acts after 0.6 s, then faster and faster until it is let go. A short press is one click.
class RepeatButton : public EventBasedSpriteButton {
 public:
  void ButtonDown() override;
  void ButtonUp(bool validClick) override;

 private:
  engine::Routine Repeat();

  engine::RoutineHandle _repeating;
  bool _hasActed = false;
};

}  // namespace game
