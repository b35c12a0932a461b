// What of the world is on the screen.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/node.h"
#include "engine/pixel_size.h"

namespace engine {

// Looks at the place of its node, always upright. Several can be live at once: each draws its layers over the
// ones before it, in the order of the cameras' own nodes (layer, then order).
class Camera : public Component {
 public:
  float HalfHeight = 6.222f;     // in world units
  std::vector<Layer> Layers;     // what it draws; none named: all
  Color Background{0, 0, 0, 1};  // behind everything, of the hindmost camera

  void Describe(Fields& fields) override;
  void OnEnabled() override;
  void OnDisabled() override;

  // Width of what is seen by its height.
  float Aspect() const;
  float Height() const { return 2 * HalfHeight; }
  float Width() const { return Height() * Aspect(); }
  // Between the world and the window (pixels from the lower left, as touches are given).
  Vec2 ToWorld(Vec2 pixels) const;
  Vec2 ToScreen(Vec2 world) const;
  // The world point at a fraction of the screen: (0, 0) is its lower left, (1, 1) its upper right corner.
  Vec2 PointAt(Vec2 fraction) const;

  uint32_t LayerMask() const;
  static const std::vector<Camera*>& FromBackToFront();

  // Size of the window, the last one that had an area. Whoever draws keeps it up to date; without a screen it
  // is 1080 × 1920.
  static PixelSize Screen();
  static void SetScreen(PixelSize size);
};

}  // namespace engine
