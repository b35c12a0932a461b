#include "analytics/fps_meter.h"

#include <algorithm>
#include <cmath>

#include "engine/clock.h"
#include "engine/loop.h"

namespace game {
namespace {

constexpr double SlowFrameSeconds = 1.0 / 50, RateIntervalSeconds = 0.5;
// Maximum number of game steps between two drawn frames. If there were more, the level was hidden, and that
// time doesn't count towards the frame rate.
constexpr uint64_t MaxStepsPerFrame = 4;
constexpr double MaxFrameSeconds = 1;  // if a frame took longer, the game was in the background

int Rate(int frames, double seconds) { return seconds > 0 ? int(std::lround(frames / seconds)) : 0; }

}  // namespace

int FpsMeter::AverageFps() const { return Rate(_frameCount, _seconds); }

void FpsMeter::CountFrame() {
  const uint64_t step = engine::Loop::CurrentFrame();
  if (step == _lastStep) return;  // already counted for another camera
  const double now = engine::Clock::Current().SecondsSinceStart();
  if (_lastStep && step - _lastStep <= MaxStepsPerFrame && now - _lastTime < MaxFrameSeconds)
    Count(now - _lastTime);
  _lastStep = step;
  _lastTime = now;
}

void FpsMeter::Count(double seconds) {
  ++_frameCount;
  _seconds += seconds;
  if (seconds > SlowFrameSeconds) ++_slowFrameCount;
  ++_intervalFrameCount;
  _intervalSeconds += seconds;
  if (_intervalSeconds < RateIntervalSeconds) return;
  const int rate = Rate(_intervalFrameCount, _intervalSeconds);
  _minFps = _intervalCount ? std::min(_minFps, rate) : rate;
  _maxFps = std::max(_maxFps, rate);
  ++_intervalCount;
  _intervalFrameCount = 0;
  _intervalSeconds = 0;
}

}  // namespace game
