// The area of a dialog. Touches outside of it close the dialog.
#pragma once

#include "engine/component.h"
#include "engine/math.h"

namespace game {

// The area of a dialog, attached to the dialog's panel. A touch that begins and ends outside of this area
// closes the dialog.
class TouchBounds : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  // Returns the area's current position and size in the world.
  engine::Rect Area() const;

  // Size of the area. 0: the size of the dialog's panel, plus a margin for the ribbon and the close button at
  // its edges.
  engine::Vec2 Size{0, 0};
  engine::Vec2 Offset{0, 0};
};

}  // namespace game
