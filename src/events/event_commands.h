// Requests to the game server about the current events.
#pragma once

#include "backend/command.h"
#include "wire/event_messages.h"

namespace game {

class CommandList;

// Adds the requests that are sent when the map opens or the player returns to it: for the current events, and
// for the player's state in them.
void AddEventCommands(CommandList& commands);

// Requests the current events. If the map is open when the response arrives, it shows what is new.
class GetEventsCommand
    : public CommandOf<wire::MessageTypes::GET_EVENTS_MSG, NoBody, wire::GetEventsResponseMessage> {
 private:
  void PerformSuccessOperation(Reply& reply) override;
};

}  // namespace game
