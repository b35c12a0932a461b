// Requests a team and its members from the game server.
#pragma once

#include <cstdint>
#include <optional>
#include <utility>

#include "backend/command.h"
#include "wire/team_messages.h"

namespace game {

class GetTeamInfoCommand : public CommandOf<wire::MessageTypes::GET_TEAM_INFO_MSG, wire::GetTeamInfoMessage,
                                            wire::GetTeamInfoResponseMessage> {
 public:
  // The team and its members, or none if the request has failed. Each member's `helpCount` is the number of
  // lives given this week.
  using TeamInfo = std::optional<wire::GetTeamInfoResponseMessage>;

  GetTeamInfoCommand(int64_t teamId, Callback<TeamInfo> onComplete)
      : _teamId(teamId), _onComplete(std::move(onComplete)) {}

 private:
  void Fill(Message& message) override { message.teamId = _teamId; }
  void PerformSuccessOperation(Reply& reply) override;
  void FailedAndNoReply(bool mayHaveArrived) override { _onComplete({}); }

  int64_t _teamId;
  Callback<TeamInfo> _onComplete;
};

}  // namespace game
