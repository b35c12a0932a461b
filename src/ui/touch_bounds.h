// How much of the screen counts as a dialog.
#pragma once

#include "engine/component.h"
#include "engine/math.h"

namespace game {

// Sits on the panel of a dialog. A touch that begins and ends outside of the rectangle closes the dialog.
class TouchBounds : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  // Where it lies in the world now.
  engine::Rect Area() const;

  // 0 is the panel itself, with the ribbon and the button at its edges.
  engine::Vec2 Size{0, 0};
  engine::Vec2 Offset{0, 0};
};

}  // namespace game
