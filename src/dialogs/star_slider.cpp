#include "dialogs/star_slider.h"

#include <array>
#include <cmath>

#include "engine/loop.h"
#include "engine/mesh.h"
#include "engine/node.h"

namespace game {
namespace {

using engine::Vec2;

const engine::Register<StarSlider> registered{"StarSlider"};

// Timing of the shine that moves across a star. The location of the shine decreases by ShineSpeed per second:
// from 1, just before the left edge of the star, to LastVisibleLocation, just beyond the right edge, and on
// to EndLocation. There, the shine pauses for PauseSeconds and then restarts. Each star starts StarInterval
// seconds after the previous one.
constexpr float ShineSpeed = 3, EndLocation = -5, LastVisibleLocation = -0.1f;
constexpr double PauseSeconds = 1, StarInterval = 0.5;

// Dimensions for a star of size 1: distances from its centre to the tips and to the corners between them, and
// half the width of the shine.
constexpr float OuterRadius = 0.38f, InnerRadius = 0.22f, ShineHalfWidth = 0.16f;
constexpr float Brightness = 0.75f;
const Vec2 Direction = glm::normalize(Vec2(1, -0.45f));

constexpr int CornerCount = 10;

// Returns a corner of the star. Corners with an even index are its tips.
Vec2 StarPoint(int i) {
  const float angle = engine::Pi * (0.5f + 2 * float(i) / CornerCount);
  return Vec2(std::cos(angle), std::sin(angle)) * (i % 2 ? InnerRadius : OuterRadius);
}

float ProjectOnDirection(Vec2 point) { return glm::dot(point, Direction); }

// Cuts a convex polygon along a line perpendicular to Direction, and returns one of the two parts.
// `linePosition`: where the line is, measured along Direction; `side`: 1 for the part beyond the line, -1 for
// the part before it.
std::vector<Vec2> ClipPolygon(const std::vector<Vec2>& piece, float linePosition, float side) {
  std::vector<Vec2> clipped;
  for (size_t i = 0; i < piece.size(); ++i) {
    const Vec2 a = piece[i], b = piece[(i + 1) % piece.size()];
    const float before = (ProjectOnDirection(a) - linePosition) * side,
                after = (ProjectOnDirection(b) - linePosition) * side;
    if (before >= 0) clipped.push_back(a);
    if (before * after < 0) clipped.push_back(a + (b - a) * (before / (before - after)));
  }
  return clipped;
}

// Adds a part of the star to the mesh. `brightest`: where the shine is brightest, measured along Direction.
void Add(engine::Mesh& mesh, const std::vector<Vec2>& piece, float brightest) {
  const int first = int(mesh.Points.size());
  for (Vec2 point : piece) {
    const float alpha = Brightness * (1 - std::abs(ProjectOnDirection(point) - brightest) / ShineHalfWidth);
    mesh.Points.push_back({point, engine::White.WithAlpha(std::max(alpha, 0.0f))});
  }
  for (int i = 2; i < int(piece.size()); ++i)
    mesh.Triangles.insert(mesh.Triangles.end(), {first, first + i - 1, first + i});
}

}  // namespace

void StarSlider::Play(int order) { _startsAt = engine::Loop::Instance()->Now() + order * StarInterval; }

void StarSlider::OnFrame() {
  const double now = engine::Loop::Instance()->Now();
  if (_startsAt == 0 || now < _startsAt) return;
  _shineLocation -= engine::StepSeconds * ShineSpeed;
  if (_shineLocation < EndLocation) {
    _shineLocation = 1;
    _startsAt = now + PauseSeconds;
  }
  Show(_shineLocation);
}

// Draws the shine. `location`: from 1 (left of the star) to LastVisibleLocation (right of it).
void StarSlider::Show(float location) {
  engine::Mesh& mesh = *Host().Get<engine::Mesh>();
  mesh.Points.clear();
  mesh.Triangles.clear();
  if (location < LastVisibleLocation) return;
  const float progress = (1 - location) / (1 - LastVisibleLocation);
  const float center = engine::Lerp(-OuterRadius - ShineHalfWidth, OuterRadius + ShineHalfWidth, progress);
  // The shine is brightest at its centre, so its left and right halves are separate polygons.
  for (int i = 0; i < CornerCount; ++i) {
    const std::vector<Vec2> part{Vec2(0, 0), StarPoint(i), StarPoint(i + 1)};
    Add(mesh, ClipPolygon(ClipPolygon(part, center - ShineHalfWidth, 1), center, -1), center);
    Add(mesh, ClipPolygon(ClipPolygon(part, center, 1), center + ShineHalfWidth, -1), center);
  }
}

}  // namespace game
