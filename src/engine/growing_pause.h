// Growing pause between attempts to reach a failing server.
#pragma once

namespace engine {

// The first pause lasts about a second, each further one twice as long, up to a minute. The lengths are
// partly random, so that players who have lost the connection at the same moment don't all reconnect at once.
//   if (!_pause.IsOver()) return;
//   Ask([this](bool served) { served ? _pause.Forget() : _pause.Begin(); });
class GrowingPause {
 public:
  // Starts the next pause, after a failed attempt.
  void Begin();
  bool IsOver() const;
  // Ends the pause because the player wants to retry now. If this attempt fails, the next pause is as long as
  // if this one hadn't been cut short.
  void End() { _end = 0; }
  // Resets the pause, after the server has responded.
  void Forget() { *this = {}; }

 private:
  double _next = 1, _end = 0;  // in seconds since the start
};

}  // namespace engine
