// The wheel over the page of the teams, while an answer is awaited.
#pragma once

#include "engine/component.h"
#include "engine/routine.h"

namespace game {

// Sits on the wheel's node, which is off while nobody waits.
class SocialLoading : public engine::Component {
 public:
  ~SocialLoading() override { _waiter.Stop(); }

  // Counted: it goes with the last Hide. Unless `fastDisplay`, it comes only when the answer takes a while.
  void Display(bool fastDisplay);
  void Hide();

 private:
  static engine::Routine ShowLater(engine::Ref<SocialLoading> loading);

  int _displayCount = 0;
  engine::RoutineHandle _waiter;
};

}  // namespace game
