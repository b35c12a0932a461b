// Test data for the league: a player who has won every level, and responses from the game server.
#pragma once

#include "data/player_data.h"
#include "league/champions_league_helper.h"
#include "shell/constants.h"

namespace support {

constexpr int LastLevel = 20;
constexpr int PlayerId = 7, GroupId = 12;
constexpr int LeagueId = 5, NextLeagueId = 6;
constexpr int64_t LeagueDuration = 90'061;  // seconds
constexpr int FirstPrize = 500;             // coins

// Marks every level as won by the player. Call this after the player's data has been loaded.
inline void WinEveryLevel(game::PlayerData& player, int64_t userId = PlayerId) {
  game::Constants::Config->MaxLevel = LastLevel;
  player.User.UserId = userId;
  player.User.WriteToDb();
  player.ServerInfo.MaxLevel = LastLevel;
  player.Levels.SaveOrUpdateLevel(LastLevel, 1000, 3);
}

// Returns a member of the player's group. `score`: the stage that they have reached. `entered`: the time at
// which they reached it.
inline wire::ClMember Member(int id, int score, int entered = 0) {
  return {.id = std::to_string(id),
          .nickname = "Player " + std::to_string(id),
          .score = score,
          .enterDate = entered};
}

// Returns the state of a league with three stages: level 12 with 5 extra moves, level 13 with 3, and level 8.
inline wire::ClStatusResponseMessage LeagueStatus(game::ClStatusType status, int id = LeagueId) {
  return {.status = status,
          .ClId = id,
          .duration = LeagueDuration,
          .levels = "12,5\n13,3\n8,0",
          .rewards = R"({"rewards":[{"id":1,"amount":)" + std::to_string(FirstPrize) +
                     R"(,"rank":1},{"id":5,"amount":2,"rank":4}]})"};
}

}  // namespace support
