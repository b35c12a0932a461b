// Asks the game server which events run, and how the player stands in them.
#pragma once

#include "backend/command.h"
#include "wire/event_messages.h"

namespace game {

class CommandList;

// Adds the questions of the map, which has just opened or to which the player has just come back.
void AddEventCommands(CommandList& commands, bool focusIn);

// Which events run. When the player has just come back, the map then shows what is new.
class GetEventsCommand
    : public CommandOf<wire::MessageTypes::GET_EVENTS_MSG, NoBody, wire::GetEventsResponseMessage> {
 public:
  explicit GetEventsCommand(bool focusIn = false) : _focusIn(focusIn) {}

 private:
  void PerformSuccessOperation(Reply& reply) override;

  bool _focusIn;
};

}  // namespace game
