#include "items/rocket_flight.h"

#include <algorithm>
#include <cmath>

#include "board/tessary_grid.h"
#include "engine/loop.h"
#include "engine/tween.h"
#include "shell/camera_helper.h"

namespace game {
namespace {

// Distance beyond the edge of the screen at which a rocket head and its trail are no longer visible.
constexpr float OffScreenMargin = 2;
constexpr float SecondsPerCell = RocketFlight::ExplodeTime;

// Returns how far a rocket head has to fly from a world position until it is out of sight.
float GetExitDistance(engine::Vec3 from, CellOffset direction) {
  const CameraMetrics& camera = *CameraHelper;
  if (direction.X != 0)
    return OffScreenMargin + (direction.X > 0 ? camera.Right.x - from.x : from.x - camera.Left.x);
  return OffScreenMargin + (direction.Y > 0 ? camera.Top.y - from.y : from.y - camera.Bottom.y);
}

}  // namespace

RocketFlight::RocketFlight(const TessaryGrid& grid, float secondsToFirstCell)
    : _grid(&grid), _secondsToFirstCell(secondsToFirstCell), _startFrame(engine::Loop::CurrentFrame()) {}

void RocketFlight::Launch(engine::Node& head, int x, int y, Direction direction) {
  const Line& line = _lines.emplace_back(x, y, ToOffset(direction));
  int step = 0;
  while (CellOn(line, step)) ++step;
  _lastStep = std::max(_lastStep, step);

  // The head hits a cell while it is still `Offset` cells away. It takes off a little before the first hit.
  const float secondsToFirstHit = (1 - Offset) * SecondsPerCell;
  const float delay = std::max(0.0f, _secondsToFirstCell - secondsToFirstHit);
  const engine::Vec3 from = head.WorldPosition();
  const float distance = GetExitDistance(from, line.Step);
  engine::MoveToWorld(head, from + engine::Vec3(line.Step.X, line.Step.Y, 0) * distance,
                      distance * SecondsPerCell)
      .SetEase(engine::Ease::Linear)
      .SetDelay(delay);
}

engine::Wait RocketFlight::WaitForStep(int step) const {
  const float seconds = step > 0 ? _secondsToFirstCell + SecondsPerCell * float(step - 1) : 0;
  return {engine::Wait::Kind::Step, _startFrame + uint64_t(std::ceil(seconds * 60 - 1e-3f)), {}};
}

Cell* RocketFlight::CellOn(const Line& line, int step) const {
  return _grid->At(line.X + line.Step.X * step, line.Y + line.Step.Y * step);
}

CellList RocketFlight::CellsAt(int step) const {
  CellList cells;
  for (const Line& line : _lines)
    if (Cell* cell = CellOn(line, step)) cells.push_back(cell);
  return cells;
}

}  // namespace game
