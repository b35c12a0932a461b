// When the next game step is due.
#pragma once

#include <algorithm>

namespace engine {

// Turns real time into steps: 60 a second on the whole, whatever the display does, and never more than 4 at
// once. What is missing after that is dropped, so the game goes on slower instead of jumping.
class Pacer {
 public:
  explicit Pacer(double now) : _due(now) {}

  // How many steps to make at that time, in seconds. A display that shows 60 pictures a second is never quite
  // in time: a step that is a little early is made all the same, so that every picture shows exactly one.
  // `speed` is how fast game time passes.
  int StepsDue(double now, double speed = 1) {
    const double rate = Rate * speed;
    _due = std::min(_due, now + 1 / rate);  // it may have been slower until now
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
  // Seconds until the next step is due in good order.
  double Wait(double now) const { return std::max(0.0, _due - now); }
  // Goes on from now, as if no time had passed.
  void Restart(double now) { _due = now + 1 / Rate; }

 private:
  static constexpr double Rate = 60, Early = 0.75;
  static constexpr int Most = 4;
  double _due;  // when the next step is due
};

}  // namespace engine
