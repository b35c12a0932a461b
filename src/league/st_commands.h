// Asks the game server about the star tournament.
#pragma once

#include <cstdint>
#include <utility>

#include "backend/command.h"
#include "wire/star_tournament_messages.h"

namespace game {

class CommandList;

// What the map asks: how the player stands. A tournament whose prize is taken makes room for the next one.
void AddStCommands(CommandList& commands);

// How the player stands; with the players of the group, if they are wanted. Tells whether the event's manager
// knows it now.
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
  bool TellManager(const Reply& reply) const;

  int64_t _groupId;
  bool _withList;
  Callback<bool> _onComplete;
};

// Takes the prize of the group's final place. Tells whether it may be paid out, and whether the server has
// answered.
class StClaimCommand
    : public CommandOf<wire::MessageTypes::ST_CLAIM_MSG, wire::StClaimMessage, wire::StClaimResponseMessage> {
 public:
  explicit StClaimCommand(int64_t groupId, Callback<bool, bool> onComplete = {})
      : _groupId(groupId), _onComplete(std::move(onComplete)) {}

 private:
  void Fill(Message& message) override { message.groupId = _groupId; }
  void PerformSuccessOperation(Reply& reply) override;
  void PerformFailureOperation() override { _onComplete(false, true); }
  void FailedAndNoReply(bool mayHaveArrived) override { _onComplete(mayHaveArrived, false); }

  int64_t _groupId;
  Callback<bool, bool> _onComplete;
};

}  // namespace game
