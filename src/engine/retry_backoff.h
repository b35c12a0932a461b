// Growing pause between attempts to reach a failing server.
#pragma once

namespace engine {

// A pause that grows with each failed attempt. The first one lasts about a second, and each further one twice
// as long, up to a minute. The lengths are partly random, so that players who have lost the connection at the
// same moment don't all reconnect at once. Call `Begin` once per attempt, either when it starts or when it
// fails. Try again once `IsOver` returns true. After a successful attempt, call `Reset`.
class RetryBackoff {
 public:
  // Starts the pause before the next attempt. Called once per attempt, when it starts or when it fails. If
  // called at the start, the pause includes the attempt itself.
  void Begin();
  bool IsOver() const;
  // Ends the current pause, for example because the player is waiting. If the next attempt fails, the pause
  // after it is longer, as usual.
  void End() { _endsAt = 0; }
  // Called after a successful attempt. Makes the next pause short again.
  void Reset() { *this = {}; }

 private:
  // Length of the next pause in seconds, and time at which the current one ends (Clock::SecondsSinceStart).
  double _nextSeconds = 1, _endsAt = 0;
};

}  // namespace engine
