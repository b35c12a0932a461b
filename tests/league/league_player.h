// Test data for the league: a player who has won every level, and responses from the game server.
#pragma once

#include "data/player_data.h"
#include "league/champions_league_helper.h"
#include "shell/constants.h"

namespace support {

constexpr int LastLevel = 20;

// Marks every level as won by the player. Call this after the player's data has been loaded.
inline void WinEveryLevel(game::PlayerData& player, int64_t userId = 7) {
  game::Constants::Config->MaxLevel = LastLevel;
  player.User.UserId = userId;
  player.ServerInfo.MaxLevel = LastLevel;
  player.Levels.SaveOrUpdateLevel(LastLevel, 1000, 3);
}

inline wire::ClMember Member(int id, int score, int entered = 0) {
  return {.id = std::to_string(id),
          .nickname = "Player " + std::to_string(id),
          .score = score,
          .enterDate = entered};
}

inline wire::ClStatusResponseMessage LeagueStatus(game::ClStatusType status, int id = 5) {
  return {.status = status,
          .ClId = id,
          .duration = 90061,
          .levels = "12,5\n13,3\n8,0",
          .rewards = R"({"rewards":[{"id":1,"amount":500,"rank":1},{"id":5,"amount":2,"rank":4}]})"};
}

}  // namespace support
