// Fingers are faster than eyes.
#pragma once

#include "engine/component.h"
#include "engine/math.h"

namespace game {

class BaseButton;

// On a button whose click costs something, or can't be taken back: it answers only once the player had time
// to read what it does, wherever it has come from. Buttons with a price and red ones have it from the kit.
class TimeToRead : public engine::Component {
 public:
  // Whether the button may be pressed; always true for one without such a component.
  static bool IsOver(const BaseButton& button);

  void Describe(engine::Fields& fields) override;
  void OnEnabled() override { BeginAnew(); }
  void OnFrame() override;
  // The button stays, but does something else now.
  void BeginAnew();

  float Seconds = 0.8f;  // 0 where a click only leads to a question

 private:
  double _since = 0;  // game time
  engine::Vec2 _place{0, 0};
};

}  // namespace game
