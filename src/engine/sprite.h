// A picture on a node.
#pragma once

#include "engine/component.h"
#include "engine/math.h"
#include "engine/picture.h"

namespace engine {

// Draws a picture at its node. In templates:
//   "sprite": { "picture": "ui/panel", "size": [7, 6], "color": "#FFFFFF80" }
class Sprite : public Component {
 public:
  engine::Picture Picture;
  // Size in the node's units; 0 for the picture's own size. Pictures with margins (buttons, panels) keep
  // their edges and are stretched in the middle.
  Vec2 Size{0, 0};
  engine::Color Color = White;
  bool FlipX = false, FlipY = false;
  bool Additive = false;  // whether it adds light to what lies below, instead of covering it

  void Describe(Fields& fields) override;
  void OnDraw(Painter& painter) override;
  Vec2 DrawnSize() const { return Size == Vec2(0, 0) ? Picture.Size() : Size; }

 private:
  void DrawSlices(Painter& painter) const;
};

}  // namespace engine
