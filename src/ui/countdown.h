// How long something still goes on.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/component.h"
#include "engine/object.h"

namespace engine {
class Label;
class Node;
}  // namespace engine

namespace game {

// Counts down to a moment of the device's clock, so that it is right also when the game was away meanwhile.
// The hand of its clock moves on by a quarter with every second.
class Countdown : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;

  // Begins anew. The action runs once, when no time is left; at once when there is none.
  void Start(int64_t seconds, std::function<void()> onFinished = {});
  // Stands still; what it shows stays.
  void Stop() { _end = 0; }
  int64_t SecondsLeft() const;

  engine::Link<engine::Label> Time;
  engine::Link<engine::Node> Hand;  // none where there is no clock
  // "01:00:05" in place of "1h 0m".
  bool ShowsSeconds = false;
  std::string FinishedText = "CL_Finished";  // a key

 private:
  void Show(int64_t seconds);

  int64_t _end = 0;  // milliseconds of the clock; 0 while it stands still
  int64_t _shown = -1;
  std::function<void()> _onFinished;
};

}  // namespace game
