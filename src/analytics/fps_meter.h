// Measures how smoothly a level runs.
#pragma once

#include <cstdint>

#include "engine/component.h"

namespace game {

// Measures the frame rate of a level. Attached to the level's node, and counts the frames in which that node
// is drawn.
class FpsMeter : public engine::Component {
 public:
  // Frames per second: on average, and in the slowest and fastest half second; 0 before the first frame.
  int AverageFps() const;
  int MinFps() const { return _intervalCount ? _minFps : AverageFps(); }
  int MaxFps() const { return _intervalCount ? _maxFps : AverageFps(); }
  // Number of frames that took longer than 20 ms.
  int SlowFrameCount() const { return _slowFrameCount; }

  void OnDraw(engine::Painter& painter) override { CountFrame(); }
  void OnPause(bool paused) override { _lastStep = 0; }
  void CountFrame();

 private:
  void Count(double seconds);

  uint64_t _lastStep = 0;  // 0: don't count the time until the next frame
  double _lastTime = 0;
  int _frameCount = 0, _slowFrameCount = 0;
  double _seconds = 0;
  // Number of frames in the current half second, number of completed half seconds, and their lowest and
  // highest frame rates.
  int _intervalFrameCount = 0, _intervalCount = 0, _minFps = 0, _maxFps = 0;
  double _intervalSeconds = 0;  // duration of the frames in the current half second
};

}  // namespace game
