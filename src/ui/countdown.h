// Shows the time left until something ends.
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

// Counts down to a time on the device's clock, so it is still correct after the game has been in the
// background. If there is a clock picture, its hand makes a quarter turn every second.
class Countdown : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;

  // Starts or restarts the countdown. Calls `onFinished` once when the time is up, or immediately if
  // `seconds` is 0.
  void Start(int64_t seconds, std::function<void()> onFinished = {});
  // Stops the countdown. The text stays as it is.
  void Stop() { _end = 0; }
  int64_t SecondsLeft() const;

  engine::Link<engine::Label> Time;
  engine::Link<engine::Node> Hand;  // null if there is no clock picture
  // Shows "10:05:00" instead of "10h 5m".
  bool ShowsSeconds = false;
  std::string FinishedText = "CL_Finished";  // key of the text shown at the end

 private:
  void Show(int64_t secondsLeft);
  void ShowTime(int seconds);

  int64_t _end = 0;  // end time in milliseconds; 0 while stopped
  int64_t _shownSeconds = -1;
  std::function<void()> _onFinished;
};

}  // namespace game
