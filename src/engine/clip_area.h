// Cuts off what lies outside of a rectangle: lists, bars that fill, masks that open.
#pragma once

#include "engine/component.h"
#include "engine/math.h"

namespace engine {

// Shows of its node and all below it only what lies in a rectangle of the node's space. The rectangle is
// upright on the screen, whatever the node's angle.
class ClipArea : public Component {
 public:
  Vec2 Size{1, 1};
  Vec2 Offset{0, 0};  // of its middle
  void Describe(Fields& fields) override;
  void OnDrawTree(Painter& painter) override;
};

}  // namespace engine
