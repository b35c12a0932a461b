// Clips nodes to a rectangle, for example the rows of a list.
#pragma once

#include "engine/component.h"
#include "engine/math.h"

namespace engine {

// Hides everything outside a rectangle, on this node and all nodes below it. The rectangle is given in the
// node's space, but stays upright on the screen when the node is rotated.
class ClipArea : public Component {
 public:
  Vec2 Size{1, 1};
  Vec2 Offset{0, 0};  // of the rectangle's centre
  void Describe(Fields& fields) override;
  void OnDrawTree(Painter& painter) override;
  bool Contains(Vec2 world) const;

 private:
  Rect Area() const { return {Offset - Size * 0.5f, Offset + Size * 0.5f}; }
};

}  // namespace engine
