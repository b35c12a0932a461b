#include "analytics/fps_meter.h"

#include <algorithm>
#include <cmath>

#include "engine/clock.h"
#include "engine/loop.h"

namespace game {
namespace {

constexpr double slowFrameSeconds = 1.0 / 50, rateIntervalSeconds = 0.5;
// Maximum number of game steps between two drawn frames. If there were more steps, the level was hidden in
// some frames, so the time isn't counted.
constexpr uint64_t maxStepsPerFrame = 4;
constexpr double maxFrameSeconds = 1;  // if a frame took longer, the game was in the background

int Rate(int frames, double seconds) { return seconds > 0 ? int(std::lround(frames / seconds)) : 0; }

}  // namespace

int FpsMeter::Average() const { return Rate(_frames, _seconds); }

void FpsMeter::CountFrame() {
  const uint64_t step = engine::Loop::CurrentFrame();
  if (step == _lastStep) return;  // already counted for another camera
  const double now = engine::Clock::Current().SinceStart();
  if (_lastStep && step - _lastStep <= maxStepsPerFrame && now - _lastTime < maxFrameSeconds)
    Count(now - _lastTime);
  _lastStep = step;
  _lastTime = now;
}

void FpsMeter::Count(double seconds) {
  ++_frames;
  _seconds += seconds;
  if (seconds > slowFrameSeconds) ++_slowFrames;
  ++_intervalFrames;
  _intervalSeconds += seconds;
  if (_intervalSeconds < rateIntervalSeconds) return;
  const int rate = Rate(_intervalFrames, _intervalSeconds);
  _slowest = _intervals ? std::min(_slowest, rate) : rate;
  _fastest = std::max(_fastest, rate);
  ++_intervals;
  _intervalFrames = 0;
  _intervalSeconds = 0;
}

}  // namespace game
