#include "analytics/fps_meter.h"

#include <algorithm>
#include <cmath>

#include "engine/clock.h"
#include "engine/loop.h"

namespace game {
namespace {

constexpr double slowPicture = 1.0 / 50, reading = 0.5;
// Maximum number of game steps between two drawn frames. If there were more steps, the level was hidden in
// some frames, so the time isn't counted.
constexpr uint64_t mostSteps = 4;
constexpr double away = 1;  // seconds; no frame takes this long, so the game was in the background

int Rate(int pictures, double seconds) { return seconds > 0 ? int(std::lround(pictures / seconds)) : 0; }

}  // namespace

int FpsMeter::Average() const { return Rate(_pictures, _seconds); }

void FpsMeter::NotePicture() {
  const uint64_t step = engine::Loop::CurrentFrame();
  if (step == _lastStep) return;  // drawn again by another camera
  const double now = engine::Clock::Current().SinceStart();
  if (_lastStep && step - _lastStep <= mostSteps && now - _lastTime < away) Count(now - _lastTime);
  _lastStep = step;
  _lastTime = now;
}

void FpsMeter::Count(double seconds) {
  ++_pictures;
  _seconds += seconds;
  if (seconds > slowPicture) ++_slow;
  ++_picturesNow;
  _secondsNow += seconds;
  if (_secondsNow < reading) return;
  const int rate = Rate(_picturesNow, _secondsNow);
  _slowest = _readings ? std::min(_slowest, rate) : rate;
  _quickest = std::max(_quickest, rate);
  ++_readings;
  _picturesNow = 0;
  _secondsNow = 0;
}

}  // namespace game
