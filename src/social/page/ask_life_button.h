// Button for asking the team for lives, below the chat.
#pragma once

#include <cstdint>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"
#include "engine/routine.h"

namespace engine {
class Label;
}

namespace game {

// The player can ask for lives every four hours; in between, a grey button counts down. In cash mode there is
// no button, because only the reward server gives lives.
class AskLifeButton : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  void OnDestroyed() override { _timeCounter.Stop(); }

  void AskForLife();
  // Starts the countdown until the player may ask for lives again. `serverTimeMs`: the current time.
  // `endTimeMs`: the end of the countdown. Both are in milliseconds, by the server's clock.
  void SetAskLifeTime(int64_t serverTimeMs, int64_t endTimeMs);
  bool CanAsk() const;

  engine::Link<engine::Node> AskLifeActiveButton, AskLifePassiveButton;  // at most one of them is shown
  engine::Link<engine::Label> AskLifeTimeLeftText;
  engine::Link<engine::Node> ClockHand;

 private:
  static engine::Routine UpdateTimeLeft(engine::Ref<AskLifeButton> button, double end);
  void UpdateButtons(int secondsLeft);

  engine::RoutineHandle _timeCounter;  // keeps running while another page is open
};

}  // namespace game
