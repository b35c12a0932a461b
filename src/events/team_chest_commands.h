// Requests to the game server about the team chest.
#pragma once

#include <cstdint>
#include <utility>

#include "backend/command.h"
#include "wire/team_chest_messages.h"

namespace game {

class CommandList;

// Adds the requests about the team chest that are sent when the map opens.
void AddTcCommands(CommandList& commands);

// Requests the state of the chest. `onComplete` is called when the state has been updated, or when the
// request has failed.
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
  void ApplyResponse(const Reply& reply) const;

  int64_t _teamId, _eventId;
  Callback<> _onComplete;
};

// Reports that the player has opened the chest.
class TcClaimCommand
    : public CommandOf<wire::MessageTypes::TC_CLAIM_MSG, wire::TcClaimMessage, wire::TcClaimResponseMessage> {
 public:
  TcClaimCommand(int64_t teamId, int64_t eventId) : _teamId(teamId), _eventId(eventId) {}
  // Returns false if there is nothing to report, because the game has no record that the player has opened
  // this team's chest. The record is deleted when the server has confirmed the report.
  bool IsValid() override;

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply&) override;

  int64_t _teamId, _eventId;
};

}  // namespace game
