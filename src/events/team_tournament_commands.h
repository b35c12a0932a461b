// Asks the game server about the tournament of teams.
#pragma once

#include <cstdint>
#include <utility>

#include "backend/command.h"
#include "wire/team_tournament_messages.h"

namespace game {

class CommandList;

// What the map asks: how the player's team stands, unless it plays and the server has said so last.
void AddTtCommands(CommandList& commands);

// How the player's team stands. Tells whether the event's manager knows it now.
class TtGetStatusCommand : public CommandOf<wire::MessageTypes::TT_STATUS_MSG, wire::TtStatusMessage,
                                            wire::TtStatusResponseMessage> {
 public:
  TtGetStatusCommand(int64_t eventId, int64_t groupId, int64_t teamId, Callback<bool> onComplete = {})
      : _eventId(eventId), _groupId(groupId), _teamId(teamId), _onComplete(std::move(onComplete)) {}

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply& reply) override;
  void PerformFailureOperation() override;
  void FailedAndNoReply(bool /*mayHaveArrived*/) override { _onComplete(false); }
  bool TellManager(const Reply& reply) const;
  static void MakeRoom();

  int64_t _eventId, _groupId, _teamId;
  Callback<bool> _onComplete;
};

// Takes the player's share; `rank` is the place of the team. Tells whether it may be paid out, and whether
// the server has answered.
class TtClaimCommand
    : public CommandOf<wire::MessageTypes::TT_CLAIM_MSG, wire::TtClaimMessage, wire::TtClaimResponseMessage> {
 public:
  TtClaimCommand(int64_t eventId, int rank, Callback<bool, bool> onComplete = {})
      : _eventId(eventId), _rank(rank), _onComplete(std::move(onComplete)) {}

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply& reply) override;
  void PerformFailureOperation() override { _onComplete(false, true); }
  void FailedAndNoReply(bool mayHaveArrived) override { _onComplete(mayHaveArrived, false); }

  int64_t _eventId;
  int _rank;
  Callback<bool, bool> _onComplete;
};

}  // namespace game
