// Decides when the next game step is due.
#pragma once

#include <algorithm>

namespace engine {

// Turns real time into game steps: 60 per second on average, whatever the display's refresh rate, and never
// more than 4 at once. If more are due, the rest is dropped, so that the game slows down instead of jumping.
class Pacer {
 public:
  explicit Pacer(double now) : _due(now) {}

  // Returns the number of steps to run at the time `now`, in seconds. `speed`: speed factor of game time.
  // Steps that are slightly early run anyway: the refreshes of a 60 Hz display are never exactly on time, and
  // each of them has to show exactly one step.
  int StepsDue(double now, double speed = 1) {
    const double rate = Rate * speed;
    _due = std::min(_due, now + 1 / rate);  // `speed` may have been lower until now
    const double behind = (now - _due) * rate + 1;
    if (behind < Early) return 0;
    const int steps = std::max(1, int(behind)), most = int(Most * std::max(1.0, speed));
    if (steps > most) {
      _due = now + 1 / rate;
      return most;
    }
    _due += steps / rate;
    return steps;
  }
  double Wait(double now) const { return std::max(0.0, _due - now); }
  // Continues from now, as if no time had passed.
  void Restart(double now) { _due = now + 1 / Rate; }

 private:
  static constexpr double Rate = 60, Early = 0.75;
  static constexpr int Most = 4;
  double _due;
};

}  // namespace engine
