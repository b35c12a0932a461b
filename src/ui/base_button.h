// What can be pressed.
#pragma once

#include "engine/component.h"

namespace game {

// Lies on the same node as the box that is touched. The box's tag tells whether it belongs to a dialog (see
// SpriteButtonListener).
class BaseButton : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  bool CanBeClicked = true;

  virtual void ButtonDown() {}
  // The touch has left the button or ended; only a valid click acts.
  virtual void ButtonUp(bool validClick);
  // The click.
  virtual void PerformAction() = 0;
};

}  // namespace game
