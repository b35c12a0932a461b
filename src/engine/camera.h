// The part of the world that is visible on the screen.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/node.h"
#include "engine/pixel_size.h"

namespace engine {

// Shows the world around its node, ignoring the node's rotation. If several cameras are live, their views are
// drawn on top of each other, sorted by `Layer` and then `Order` of the cameras' nodes.
class Camera : public Component {
 public:
  float HalfHeight = 6.222f;     // half the height of the visible area, in world units
  std::vector<Layer> Layers;     // layers to draw; empty for all
  Color Background{0, 0, 0, 1};  // on the screen, only the rearmost camera's background is drawn

  void Describe(Fields& fields) override;
  void OnEnabled() override;
  void OnDisabled() override;

  // Width of the visible area divided by its height.
  float Aspect() const;
  float Height() const { return 2 * HalfHeight; }
  float Width() const { return Height() * Aspect(); }
  // Convert between positions in the world and in the window (in pixels from the lower left, like touches).
  Vec2 ToWorld(Vec2 pixels) const;
  Vec2 ToScreen(Vec2 world) const;
  // Returns the world position of a point on the screen. `fraction`: (0, 0) is the lower left corner of the
  // screen, (1, 1) the upper right one.
  Vec2 PointAt(Vec2 fraction) const;

  uint32_t LayerMask() const;
  // Returns all live cameras, in the order in which their views are drawn. The list is valid until the next
  // call.
  static const std::vector<Camera*>& FromBackToFront();

  // Size of the window. Until the painter has set it, it is 1080 × 1920. While the window is hidden, its last
  // size is kept.
  static PixelSize WindowSize();
  static void SetWindowSize(PixelSize size);
};

}  // namespace engine
