// The time between tries to reach a server that fails.
#pragma once

namespace engine {

// The first pause lasts about a second, each further one twice as long, up to a minute. Everybody else may
// have lost the same server in the same moment: no two players pause alike.
//   if (!_pause.IsOver()) return;
//   Ask([this](bool served) { served ? _pause.Forget() : _pause.Begin(); });
class GrowingPause {
 public:
  // One more try has failed.
  void Begin();
  bool IsOver() const;
  // The player wants it now. If that fails, too, the next pause is as long as it would have been.
  void End() { _end = 0; }
  // The server is there again.
  void Forget() { *this = {}; }

 private:
  double _next = 1, _end = 0;  // in seconds since the start
};

}  // namespace engine
