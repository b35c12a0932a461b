// A curve to place things along.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/math.h"

namespace game {

// A point of the curve, in the space of its node. The handles, relative to the point, pull the curve before
// and behind it; a handle of zero doesn't.
struct BezierPoint {
  engine::Vec3 Position{0, 0, 0}, Handle1{0, 0, 0}, Handle2{0, 0, 0};
  void Describe(engine::Fields& fields);
};

class BezierCurve : public engine::Component {
 public:
  std::vector<BezierPoint> Points;
  bool Close = false;  // the last point joins the first

  void Describe(engine::Fields& fields) override;
  // The place in the world at a fraction of the curve's length, from 0 to 1.
  engine::Vec3 GetPointAt(float t) const;
};

}  // namespace game
