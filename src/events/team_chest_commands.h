// Asks the game server about the team's chest.
#pragma once

#include <cstdint>
#include <utility>

#include "backend/command.h"
#include "wire/team_chest_messages.h"

namespace game {

class CommandList;

// What the map asks: a chest that was opened and that the server doesn't know of is told again, and how the
// chest of another team stands.
void AddTcCommands(CommandList& commands);

// How the chest stands. The action runs when that is known, or can't be known now.
class TcGetStatusCommand : public CommandOf<wire::MessageTypes::TC_STATUS_MSG, wire::TcStatusMessage,
                                            wire::TcStatusResponseMessage> {
 public:
  TcGetStatusCommand(int64_t teamId, int64_t eventId, Callback<> onComplete = {})
      : _teamId(teamId), _eventId(eventId), _onComplete(std::move(onComplete)) {}

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply& reply) override;
  void PerformFailureOperation() override;
  void FailedAndNoReply(bool /*mayHaveArrived*/) override { _onComplete(); }
  void TellManager(const Reply& reply) const;
  bool AsksForNext();

  int64_t _teamId, _eventId;
  Callback<> _onComplete;
};

// The player has opened it.
class TcClaimCommand
    : public CommandOf<wire::MessageTypes::TC_CLAIM_MSG, wire::TcClaimMessage, wire::TcClaimResponseMessage> {
 public:
  TcClaimCommand(int64_t teamId, int64_t eventId) : _teamId(teamId), _eventId(eventId) {}
  // Whether it is still to be told: what was in the chest may have found no room on the disk.
  bool IsValid() override;

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply&) override;

  int64_t _teamId, _eventId;
};

}  // namespace game
