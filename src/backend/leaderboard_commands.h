// The best players and teams, as the game server knows them. Their tables then have them.
#pragma once

#include <utility>

#include "backend/command.h"
#include "engine/routine.h"
#include "wire/leaderboard_messages.h"

namespace game {

// The players of the world.
class GetPlayersLeaderboardCommand : public CommandOf<wire::MessageTypes::GET_PLAYERS_LEADERBOARD_MSG, NoBody,
                                                      wire::GetPlayersLeaderboardResponseMessage> {
 public:
  explicit GetPlayersLeaderboardCommand(Callback<bool> onComplete) : _onComplete(std::move(onComplete)) {}

 private:
  void PerformSuccessOperation(Reply& reply) override;
  void FailedAndNoReply(bool mayHaveArrived) override { _onComplete(false); }

  Callback<bool> _onComplete;
};

// The teams of the world.
class GetTeamLeaderboardCommand : public CommandOf<wire::MessageTypes::GET_TEAM_LEADERBOARD_MSG, NoBody,
                                                   wire::GetTeamLeaderboardResponseMessage> {
 public:
  explicit GetTeamLeaderboardCommand(Callback<bool> onComplete) : _onComplete(std::move(onComplete)) {}

 private:
  void PerformSuccessOperation(Reply& reply) override;
  void FailedAndNoReply(bool mayHaveArrived) override { _onComplete(false); }

  Callback<bool> _onComplete;
};

// Both, of the world and of the player's country.
class GetAllLeaderboardsCommand : public CommandOf<wire::MessageTypes::GET_ALL_LEADERBOARDS_MSG, NoBody,
                                                   wire::GetAllLeaderboardsResponseMessage> {
 public:
  explicit GetAllLeaderboardsCommand(Callback<bool> onComplete) : _onComplete(std::move(onComplete)) {}

 private:
  void PerformSuccessOperation(Reply& reply) override;
  void FailedAndNoReply(bool mayHaveArrived) override { _onComplete(false); }

  static engine::Routine Store(Reply reply, Callback<bool> onComplete);

  Callback<bool> _onComplete;
};

}  // namespace game
