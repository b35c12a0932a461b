// Curve along which nodes can be placed.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/math.h"

namespace game {

// A point of the curve, in the local space of its node. The handles are relative to the point: Handle1 bends
// the curve before the point, Handle2 the curve after it. A handle of zero has no effect.
struct BezierPoint {
  engine::Vec3 Position{0, 0, 0}, Handle1{0, 0, 0}, Handle2{0, 0, 0};
  void Describe(engine::Fields& fields);
};

class BezierCurve : public engine::Component {
 public:
  std::vector<BezierPoint> Points;
  bool Close = false;  // connects the last point with the first

  void Describe(engine::Fields& fields) override;
  // Returns the world position at a fraction of the curve's length, from 0 to 1.
  engine::Vec3 GetPointAt(float t) const;
};

}  // namespace game
