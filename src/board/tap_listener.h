// Turns touches into taps on the board.
#pragma once

#include "board/abstract_tap_listener.h"
#include "engine/per_run.h"

namespace game {

// Highlights the group under the finger, and taps the cell where the finger is lifted.
class TapListener : public AbstractTapListener, public engine::SingleInstance<TapListener> {
 protected:
  void TouchStarted(engine::Vec2 position) override;
  void TouchMoved(engine::Vec2 position) override;
  void TouchEnded(engine::Vec2 position) override;
  void TouchCanceled() override;

 private:
  engine::Ref<Cell> _latestCell;  // under the finger
};

}  // namespace game
