#include "shell/bezier_curve.h"

#include "engine/fields.h"

namespace game {
using engine::Vec3;
namespace {

const engine::Register<BezierCurve> registered{"BezierCurve"};

constexpr int SampleCount = 10;

// Returns the point at `t` (0 to 1) between two neighbouring points. If only one of them has a handle, the
// curve bends towards it; without handles, it is straight.
Vec3 PointOn(const BezierPoint& from, const BezierPoint& to, float t) {
  const Vec3 none(0), a = from.Position, d = to.Position;
  const bool hasStartHandle = from.Handle2 != none, hasEndHandle = to.Handle1 != none;
  const float u = 1 - t;
  if (!hasStartHandle && !hasEndHandle) return u * a + t * d;
  const Vec3 b = a + from.Handle2, c = d + to.Handle1;
  if (hasStartHandle && hasEndHandle)
    return u * u * u * a + 3 * u * u * t * b + 3 * u * t * t * c + t * t * t * d;
  return u * u * a + 2 * u * t * (hasStartHandle ? b : c) + t * t * d;
}

float LengthOf(const BezierPoint& from, const BezierPoint& to) {
  float length = 0;
  Vec3 last = from.Position;
  for (int i = 1; i <= SampleCount; ++i) {
    const Vec3 next = PointOn(from, to, float(i) / SampleCount);
    length += engine::Length(next - last);
    last = next;
  }
  return length;
}

}  // namespace

void BezierPoint::Describe(engine::Fields& fields) {
  fields("Position", Position);
  fields("Handle1", Handle1);
  fields("Handle2", Handle2);
}

void BezierCurve::Describe(engine::Fields& fields) {
  fields("Points", Points);
  fields("Close", Close);
}

Vec3 BezierCurve::GetPointAt(float t) const {
  const auto inWorld = [&](Vec3 position) { return Host().ToWorld(position); };
  if (Points.empty()) return inWorld(Vec3(0));
  if (t <= 0) return inWorld(Points.front().Position);
  if (t >= 1) return inWorld(Points.back().Position);
  // A closed curve has another segment, which returns to the first point.
  const size_t segmentCount = Close ? Points.size() : Points.size() - 1;
  const auto endOf = [&](size_t segment) -> const BezierPoint& {
    return Points[(segment + 1) % Points.size()];
  };
  float totalLength = 0;
  for (size_t i = 0; i < segmentCount; ++i) totalLength += LengthOf(Points[i], endOf(i));
  float distanceLeft = t * totalLength;
  for (size_t i = 0; i < segmentCount; ++i) {
    const float length = LengthOf(Points[i], endOf(i));
    if (distanceLeft < length) return inWorld(PointOn(Points[i], endOf(i), distanceLeft / length));
    distanceLeft -= length;
  }
  return inWorld(Points.back().Position);
}

}  // namespace game
