// Decides when the next game step is due.
#pragma once

#include <algorithm>

#include "engine/loop.h"

namespace engine {

// Turns real time into game steps. At normal speed, there are 60 per second on average, whatever the
// display's refresh rate, and never more than 4 at once. If more are due, the rest is dropped, so that the
// game slows down instead of jumping.
class Pacer {
 public:
  explicit Pacer(double now) : _nextStepAt(now) {}

  // Returns how many steps are due, and counts them as done. `now`: current time in seconds; `speed`: speed
  // factor of game time. A step may run slightly early, because each refresh of a 60 Hz display has to show
  // exactly one step, and refreshes are never exactly on time.
  int TakeDueSteps(double now, double speed = 1) {
    const double rate = StepsPerSecond * speed;
    _nextStepAt = std::min(_nextStepAt, now + 1 / rate);     // `speed` may have been lower until now
    const double dueSteps = (now - _nextStepAt) * rate + 1;  // 1 if the next step is exactly on time
    if (dueSteps < MinStepProgress) return 0;
    const int steps = std::max(1, int(dueSteps)), maxSteps = int(MaxSteps * std::max(1.0, speed));
    if (steps > maxSteps) {
      _nextStepAt = now + 1 / rate;
      return maxSteps;
    }
    _nextStepAt += steps / rate;
    return steps;
  }
  double SecondsToNextStep(double now) const { return std::max(0.0, _nextStepAt - now); }
  // Continues from now, as if no time had passed.
  void Restart(double now) { _nextStepAt = now + 1 / StepsPerSecond; }

 private:
  static constexpr double MinStepProgress = 0.75;
  static constexpr int MaxSteps = 4;
  double _nextStepAt;
};

}  // namespace engine
