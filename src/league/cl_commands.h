// Requests to the game server about the champions league.
#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "backend/command.h"
#include "events/prize_claim.h"
#include "wire/champions_league_messages.h"

namespace game {

// Base class of requests that pass the response to `onResponse`, or null after a failure.
template <wire::MessageTypes type, wire::Message MessageBody, wire::Message ReplyBody>
class CLRequestCommand : public CommandOf<type, MessageBody, ReplyBody> {
 public:
  using ResponseCallback = Callback<const ReplyBody*>;
  explicit CLRequestCommand(ResponseCallback onResponse) : _onResponse(std::move(onResponse)) {}

 private:
  void PerformSuccessOperation(ReplyBody& reply) override { _onResponse(&reply); }
  void FailedAndNoReply(bool /*mayHaveArrived*/) override { _onResponse(nullptr); }

  ResponseCallback _onResponse;
};

// Requests the state of the league and the player's progress in it.
class CLGetStatusCommand : public CLRequestCommand<wire::MessageTypes::CL_STATUS_MSG, wire::ClStatusMessage,
                                                   wire::ClStatusResponseMessage> {
 public:
  using CLRequestCommand::CLRequestCommand;

 private:
  void Fill(Message& message) override;
};

// Enters the league. `nickname`: a new nickname, or empty.
class CLJoinCommand : public CLRequestCommand<wire::MessageTypes::CL_JOIN_MSG, wire::ClJoinMessage,
                                              wire::ClJoinResponseMessage> {
 public:
  CLJoinCommand(std::string nickname, ResponseCallback onResponse)
      : CLRequestCommand(std::move(onResponse)), _nickname(std::move(nickname)) {}

 private:
  void Fill(Message& message) override;

  std::string _nickname;
};

// Requests the members of the player's league group.
class CLGetLeaderboardCommand
    : public CLRequestCommand<wire::MessageTypes::CL_GET_LEADERBOARD_MSG, wire::ClGetLeaderboardMessage,
                              wire::ClGetLeaderboardResponseMessage> {
 public:
  using CLRequestCommand::CLRequestCommand;

 private:
  void Fill(Message& message) override;
};

// Requests the stages that other players have reached.
class CLUserScoresCommand
    : public CLRequestCommand<wire::MessageTypes::CL_USER_SCORES_MSG, wire::ClUserScoresMessage,
                              wire::ClUserScoresResponseMessage> {
 public:
  CLUserScoresCommand(std::vector<int64_t> userIds, ResponseCallback onResponse)
      : CLRequestCommand(std::move(onResponse)), _userIds(std::move(userIds)) {}

 private:
  void Fill(Message& message) override { message.idList = _userIds; }

  std::vector<int64_t> _userIds;
};

// Reports the player's stage. Not sent if the server already knows it.
class CLSyncLevelCommand : public CommandOf<wire::MessageTypes::CL_SYNC_LEVEL_MSG, wire::ClSyncLevelMessage> {
 public:
  bool IsValid() override;

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply& reply) override;

  int _levelNo = 0, _stars = 0;
};

// Claims the prize.
class CLClaimCommand : public CommandOf<wire::MessageTypes::CL_CLAIM_MSG, wire::ClClaimMessage> {
 public:
  explicit CLClaimCommand(int leagueId, Callback<ClaimResult> onComplete = {})
      : _leagueId(leagueId), _onComplete(std::move(onComplete)) {}

 private:
  void Fill(Message& message) override { message.ClId = _leagueId; }
  void PerformSuccessOperation(Reply&) override { _onComplete(ClaimResult::Granted); }
  void PerformFailureOperation() override { _onComplete(ClaimResult::Refused); }
  void FailedAndNoReply(bool mayHaveArrived) override {
    _onComplete(mayHaveArrived ? ClaimResult::MaybeGranted : ClaimResult::NeverArrived);
  }

  int _leagueId;
  Callback<ClaimResult> _onComplete;
};

}  // namespace game
