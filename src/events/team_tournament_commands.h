// Requests to the game server about the team tournament.
#pragma once

#include <cstdint>
#include <utility>

#include "backend/command.h"
#include "events/prize_claim.h"
#include "wire/team_tournament_messages.h"

namespace game {

class CommandList;

// Adds the request about the team tournament that is sent when the map opens, if one is necessary.
void AddTtCommands(CommandList& commands);

// Requests the state of the player's team in the tournament. `onComplete` receives true if
// TeamTournamentEventManager has accepted the response.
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
  bool ApplyResponse(const Reply& reply) const;
  static void StartNextTournament();

  int64_t _eventId, _groupId, _teamId;
  Callback<bool> _onComplete;
};

// Claims the player's share of the prize. `rank`: place of the team.
class TtClaimCommand
    : public CommandOf<wire::MessageTypes::TT_CLAIM_MSG, wire::TtClaimMessage, wire::TtClaimResponseMessage> {
 public:
  TtClaimCommand(int64_t eventId, int rank, Callback<ClaimResult> onComplete = {})
      : _eventId(eventId), _rank(rank), _onComplete(std::move(onComplete)) {}

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply& reply) override;
  void PerformFailureOperation() override { _onComplete(ClaimResult::Refused); }
  void FailedAndNoReply(bool mayHaveArrived) override {
    _onComplete(mayHaveArrived ? ClaimResult::MaybeGranted : ClaimResult::NeverArrived);
  }

  int64_t _eventId;
  int _rank;
  Callback<ClaimResult> _onComplete;
};

}  // namespace game
