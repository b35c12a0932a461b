// Loading wheel over the team page.
#pragma once

#include "engine/component.h"
#include "engine/routine.h"

namespace game {

// Shows the loading wheel by activating the node to which this component is attached.
class SocialLoading : public engine::Component {
 public:
  ~SocialLoading() override { _waiter.Stop(); }

  // Shows the loading wheel until Hide has been called as many times as Display. `immediately`: whether to
  // show it at once instead of after a short delay.
  void Display(bool immediately);
  void Hide();

 private:
  static engine::Routine ShowLater(engine::Ref<SocialLoading> loading);

  int _displayCount = 0;
  engine::RoutineHandle _waiter;
};

}  // namespace game
