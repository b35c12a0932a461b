// Requests to the game server about the star tournament.
#pragma once

#include <cstdint>
#include <utility>

#include "backend/command.h"
#include "events/prize_claim.h"
#include "wire/star_tournament_messages.h"

namespace game {

class CommandList;

// Adds the request about the star tournament that is sent when the map opens.
void AddStCommands(CommandList& commands);

// Requests the player's state in the tournament, and with `withList` also the members of the player's group.
// `onComplete` receives true if StarTournamentEventManager has accepted the response.
class StGetStatusCommand : public CommandOf<wire::MessageTypes::ST_STATUS_MSG, wire::StStatusMessage,
                                            wire::StStatusResponseMessage> {
 public:
  StGetStatusCommand(int64_t groupId, bool withList, Callback<bool> onComplete = {})
      : _groupId(groupId), _withList(withList), _onComplete(std::move(onComplete)) {}

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply& reply) override;
  void PerformFailureOperation() override;
  void FailedAndNoReply(bool /*mayHaveArrived*/) override { _onComplete(false); }
  bool ApplyResponse(const Reply& reply) const;

  int64_t _groupId;
  bool _withList;
  Callback<bool> _onComplete;
};

// Claims the player's prize after the tournament.
class StClaimCommand
    : public CommandOf<wire::MessageTypes::ST_CLAIM_MSG, wire::StClaimMessage, wire::StClaimResponseMessage> {
 public:
  explicit StClaimCommand(int64_t groupId, Callback<ClaimResult> onComplete = {})
      : _groupId(groupId), _onComplete(std::move(onComplete)) {}

 private:
  void Fill(Message& message) override { message.groupId = _groupId; }
  void PerformSuccessOperation(Reply& reply) override;
  void PerformFailureOperation() override { _onComplete(ClaimResult::Refused); }
  void FailedAndNoReply(bool mayHaveArrived) override {
    _onComplete(mayHaveArrived ? ClaimResult::MaybeGranted : ClaimResult::NeverArrived);
  }

  int64_t _groupId;
  Callback<ClaimResult> _onComplete;
};

}  // namespace game
