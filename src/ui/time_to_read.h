// Gives the player time to read a button before it can be pressed.
#pragma once

#include "engine/component.h"
#include "engine/math.h"

namespace game {

class BaseButton;

// Makes a button ignore clicks until the player has had time to read it. Attached to buttons whose click
// costs something or can't be undone, such as the red buttons and those with a price (see
// assets/templates/Kit/README.md).
class TimeToRead : public engine::Component {
 public:
  // Whether the button may be pressed. Always true for a button without this component.
  static bool IsOver(const BaseButton& button);

  void Describe(engine::Fields& fields) override;
  void OnEnabled() override { Restart(); }
  void OnFrame() override;
  // Restarts the waiting time. Called when the price or the effect of a visible button has changed.
  void Restart();

  float Seconds = 0.8f;  // 0 for buttons that only open a confirmation dialog

 private:
  double _restartedAt = 0;  // game time
  engine::Vec2 _lastPosition{0, 0};
};

}  // namespace game
