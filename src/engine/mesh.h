// Coloured triangles on a node, for example for gradients and dimmed areas.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/component.h"
#include "engine/math.h"

namespace engine {

class Mesh : public Component {
 public:
  struct Point {
    Vec2 Place{0, 0};  // in the node's units
    engine::Color Color = White;
    void Describe(Fields& fields);
  };
  std::vector<Point> Points;
  std::vector<int> Triangles;   // indices into Points, three per triangle
  engine::Color Color = White;  // multiplied by the colours of the points
  bool Additive = false;

  void Describe(Fields& fields) override;
  void OnDraw(Painter& painter) override;
};

}  // namespace engine
