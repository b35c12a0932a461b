// How smoothly a level runs.
#pragma once

#include <cstdint>

#include "engine/component.h"

namespace game {

// Counts the pictures that show the node it sits on.
class FpsMeter : public engine::Component {
 public:
  // Pictures a second: over the whole time, and in the slowest and quickest half second; 0 before the first.
  int Average() const;
  int Slowest() const { return _readings ? _slowest : Average(); }
  int Quickest() const { return _readings ? _quickest : Average(); }
  // Pictures that came later than 50 a second would.
  int SlowPictures() const { return _slow; }

  void OnDraw(engine::Painter& painter) override { NotePicture(); }
  void OnPause(bool paused) override { _lastStep = 0; }
  void NotePicture();

 private:
  void Count(double seconds);

  uint64_t _lastStep = 0;  // 0: the time since the last picture means nothing
  double _lastTime = 0;
  int _pictures = 0, _slow = 0;
  double _seconds = 0;
  // Of the half second that goes on now, and of those that are over.
  int _picturesNow = 0, _readings = 0, _slowest = 0, _quickest = 0;
  double _secondsNow = 0;
};

}  // namespace game
