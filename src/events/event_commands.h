// Asks the game server which events run.
#pragma once

#include "backend/command.h"
#include "engine/per_run.h"
#include "wire/event_messages.h"

namespace game {

class GetEventsCommand
    : public CommandOf<wire::MessageTypes::GET_EVENTS_MSG, NoBody, wire::GetEventsResponseMessage> {
 public:
  // The player just came back to the game.
  explicit GetEventsCommand(bool focusIn = false) : _focusIn(focusIn) {}

  // The events are new since the player came back: whoever hears next how the player stands in one of them
  // lets the map tell of it, and sets this back.
  static inline engine::PerRun<bool> StartAnimationFlowOnFocusIn{false};

 private:
  void PerformSuccessOperation(Reply& reply) override;

  bool _focusIn;
};

}  // namespace game
