#include "devtools/repeat_button.h"

namespace game {
namespace {
const engine::Register<RepeatButton> registered{"RepeatButton"};
}

void RepeatButton::ButtonDown() {
  EventBasedSpriteButton::ButtonDown();
  _hasRepeated = false;
  _repeating = StartRoutine(Repeat());
}

void RepeatButton::ButtonUp(bool validClick) {
  _repeating.Stop();
  EventBasedSpriteButton::ButtonUp(validClick && !_hasRepeated);
}

engine::Routine RepeatButton::Repeat() {
  co_await engine::Seconds(0.6f);
  _hasRepeated = true;
  for (int i = 0;; ++i) {
    PerformAction();
    co_await engine::Seconds(i < 4 ? 0.125f : 0.04f);
  }
}

}  // namespace game
