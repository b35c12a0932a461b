// Handles taps on the board while a booster is selected.
#pragma once

#include "board/abstract_tap_listener.h"
#include "engine/per_run.h"

namespace game {

class BoosterManager;

// Uses the selected booster on the tapped cell. While a booster is selected, the node of this listener is
// active instead of the TapListener's.
class BoosterTapListener : public AbstractTapListener, public engine::SingleInstance<BoosterTapListener> {
 public:
  void Describe(engine::Fields& fields) override;

  engine::Link<BoosterManager> CurrentBoosterManager;

 protected:
  void TouchStarted(engine::Vec2 position) override;
  void TouchEnded(engine::Vec2 position) override;
  void TouchCanceled() override;

 private:
  bool _startedOutside = false;  // whether the touch began outside the board
};

}  // namespace game
