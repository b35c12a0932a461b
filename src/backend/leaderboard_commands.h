// Commands that fetch the leaderboards of players and teams, and store them in their tables.
#pragma once

#include <utility>

#include "backend/command.h"
#include "engine/routine.h"
#include "wire/leaderboard_messages.h"

namespace game {

// Fetches the worldwide leaderboard of players. Currently never sent (see GetAllLeaderboardsCommand).
class GetPlayersLeaderboardCommand : public CommandOf<wire::MessageTypes::GET_PLAYERS_LEADERBOARD_MSG, NoBody,
                                                      wire::GetPlayersLeaderboardResponseMessage> {
 public:
  explicit GetPlayersLeaderboardCommand(Callback<bool> onComplete) : _onComplete(std::move(onComplete)) {}

 private:
  void PerformSuccessOperation(Reply& reply) override;
  void FailedAndNoReply(bool mayHaveArrived) override { _onComplete(false); }

  Callback<bool> _onComplete;
};

// Fetches the worldwide leaderboard of teams. Currently never sent (see GetAllLeaderboardsCommand).
class GetTeamLeaderboardCommand : public CommandOf<wire::MessageTypes::GET_TEAM_LEADERBOARD_MSG, NoBody,
                                                   wire::GetTeamLeaderboardResponseMessage> {
 public:
  explicit GetTeamLeaderboardCommand(Callback<bool> onComplete) : _onComplete(std::move(onComplete)) {}

 private:
  void PerformSuccessOperation(Reply& reply) override;
  void FailedAndNoReply(bool mayHaveArrived) override { _onComplete(false); }

  Callback<bool> _onComplete;
};

// Fetches both leaderboards, worldwide and for the player's country.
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
