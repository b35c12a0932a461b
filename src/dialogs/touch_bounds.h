// How much of the screen counts as a dialog.
#pragma once

#include "engine/component.h"
#include "engine/math.h"

namespace game {

// A rectangle about the dialog's place. A touch that begins and ends outside of it closes the dialog.
class TouchBounds : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  engine::Vec2 Size{0, 0};
  engine::Vec2 Offset{0, 0};
};

}  // namespace game
