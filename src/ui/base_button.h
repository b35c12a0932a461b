// Base class of everything that the player can press.
#pragma once

#include "engine/component.h"

namespace game {

// Base class of buttons. A button is on the same node as its touch box. The node's tag says whether the
// button belongs to a dialog (see SpriteButtonListener).
class BaseButton : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  bool CanBeClicked = true;

  virtual void ButtonDown() {}
  // Called when the touch has ended or has left the button. `validClick`: whether the touch was a click,
  // which triggers the action.
  virtual void ButtonUp(bool validClick);
  // Called when the button is clicked.
  virtual void PerformAction() = 0;
};

}  // namespace game
