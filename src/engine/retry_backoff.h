// Growing pause between attempts to reach a failing server.
#pragma once

namespace engine {

// A pause that grows with each failed attempt. The first one lasts about a second, and each further one twice
// as long, up to a minute. The lengths are partly random, so that players who have lost the connection at the
// same moment don't all reconnect at once. After a failed attempt, call `Begin`, and try again once `IsOver`
// returns true. After a successful one, call `Reset`.
class RetryBackoff {
 public:
  // Called after a failed attempt. Starts the next pause.
  void Begin();
  bool IsOver() const;
  // Called when the player wants to retry now. Ends the current pause. If the attempt fails, the next pause
  // is longer, as usual.
  void End() { _endsAt = 0; }
  // Called after a successful attempt. Makes the next pause short again.
  void Reset() { *this = {}; }

 private:
  // Length of the next pause in seconds, and time at which the current one ends (Clock::SecondsSinceStart).
  double _nextSeconds = 1, _endsAt = 0;
};

}  // namespace engine
