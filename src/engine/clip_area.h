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
  // Whether something at that point of the world can be seen.
  bool Shows(Vec2 world) const;

 private:
  Rect Area() const { return {Offset - Size * 0.5f, Offset + Size * 0.5f}; }
};

}  // namespace engine
