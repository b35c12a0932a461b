// Asks the game server about the team's chest.
#pragma once

#include <cstdint>

#include "backend/command.h"
#include "wire/team_chest_messages.h"

namespace game {

// How the chest stands. With `focusIn`, the player has just come back, and the map then shows what is new.
class TcGetStatusCommand : public CommandOf<wire::MessageTypes::TC_STATUS_MSG, wire::TcStatusMessage,
                                            wire::TcStatusResponseMessage> {
 public:
  TcGetStatusCommand(int64_t teamId, int64_t eventId, bool focusIn = false)
      : _teamId(teamId), _eventId(eventId), _focusIn(focusIn) {}

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply& reply) override;
  static void TellManager(const Reply& reply);

  int64_t _teamId, _eventId;
  bool _focusIn;
};

// The player has opened it.
class TcClaimCommand
    : public CommandOf<wire::MessageTypes::TC_CLAIM_MSG, wire::TcClaimMessage, wire::TcClaimResponseMessage> {
 public:
  TcClaimCommand(int64_t teamId, int64_t eventId) : _teamId(teamId), _eventId(eventId) {}

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply&) override;

  int64_t _teamId, _eventId;
};

}  // namespace game
