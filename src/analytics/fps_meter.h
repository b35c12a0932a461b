// Measures how smoothly a level runs.
#pragma once

#include <cstdint>

#include "engine/component.h"

namespace game {

// Counts the drawn frames that show its node.
class FpsMeter : public engine::Component {
 public:
  // Frames per second: on average, and in the slowest and fastest half second; 0 before the first frame.
  int Average() const;
  int Slowest() const { return _intervals ? _slowest : Average(); }
  int Fastest() const { return _intervals ? _fastest : Average(); }
  // Number of frames that took longer than 1/50 second.
  int SlowFrames() const { return _slowFrames; }

  void OnDraw(engine::Painter& painter) override { CountFrame(); }
  void OnPause(bool paused) override { _lastStep = 0; }
  void CountFrame();

 private:
  void Count(double seconds);

  uint64_t _lastStep = 0;  // 0: don't count the time until the next frame
  double _lastTime = 0;
  int _frames = 0, _slowFrames = 0;
  double _seconds = 0;
  // Number of frames in the current half second, number of completed half seconds, and their lowest and
  // highest frame rates.
  int _intervalFrames = 0, _intervals = 0, _slowest = 0, _fastest = 0;
  double _intervalSeconds = 0;  // duration of the frames in the current half second
};

}  // namespace game
