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
  int Slowest() const { return _readings ? _slowest : Average(); }
  int Quickest() const { return _readings ? _quickest : Average(); }
  // Number of frames that took longer than 1/50 second.
  int SlowPictures() const { return _slow; }

  void OnDraw(engine::Painter& painter) override { NotePicture(); }
  void OnPause(bool paused) override { _lastStep = 0; }
  void NotePicture();

 private:
  void Count(double seconds);

  uint64_t _lastStep = 0;  // 0: don't count the time until the next frame
  double _lastTime = 0;
  int _pictures = 0, _slow = 0;
  double _seconds = 0;
  // Counts of the current half second, and results of the previous ones.
  int _picturesNow = 0, _readings = 0, _slowest = 0, _quickest = 0;
  double _secondsNow = 0;
};

}  // namespace game
