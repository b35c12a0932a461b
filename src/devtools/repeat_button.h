// A button that keeps clicking while it is held.
#pragma once

#include "engine/routine.h"
#include "ui/event_based_sprite_button.h"

namespace game {

// A button that repeats its click while it is held, starting after 0.6 s and then getting faster. A short
// press is a single click.
class RepeatButton : public EventBasedSpriteButton {
 public:
  void ButtonDown() override;
  void ButtonUp(bool validClick) override;

 private:
  engine::Routine Repeat();

  engine::RoutineHandle _repeating;
  bool _hasRepeated = false;
};

}  // namespace game
