// Asks the game server which events run, and how the player stands in them.
#pragma once

#include "backend/command.h"
#include "wire/event_messages.h"

namespace game {

class CommandList;

// Adds the questions of the map, which has just opened or to which the player has just come back.
void AddEventCommands(CommandList& commands);

// Which events run. If the map is open when the answer comes, it shows what is new.
class GetEventsCommand
    : public CommandOf<wire::MessageTypes::GET_EVENTS_MSG, NoBody, wire::GetEventsResponseMessage> {
 private:
  void PerformSuccessOperation(Reply& reply) override;
};

}  // namespace game
