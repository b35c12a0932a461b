// The best players.
#pragma once

#include <string>

#include "data/generic_dao.h"
#include "data/leaderboard_type.h"
#include "data/player_team.h"
#include "engine/per_run.h"

namespace wire {
struct GetPlayersLeaderboardResponseMessage;
}

namespace game {

// A player's place in one of the two lists.
struct PlayersLeaderboardEntity : Entity {
  std::string NickName;
  int64_t TeamId = -1;
  std::string TeamName;
  std::string Badge;
  int Score = 0;           // the level that the player is at
  int CLScore = 0;         // the best stage of the champions league
  int64_t UpdateTime = 0;  // among equals, the earlier one ranks higher
  int64_t UserId = 0;
  int LeaderboardType = 1;
};

// The table "PlayersLeaderboard". The server sends whole lists; in between, the player's own rows follow what
// the player does.
class PlayersLeaderboardDAO : public GenericDao<PlayersLeaderboardEntity>,
                              public engine::SingleInstance<PlayersLeaderboardDAO> {
 public:
  PlayersLeaderboardDAO();

  // One list, the best first.
  std::vector<PlayersLeaderboardEntity> GetLeaderBoardEntries(LeaderboardType type) const;
  // Puts the server's list in place of the old one.
  void UpdateFromBackend(const wire::GetPlayersLeaderboardResponseMessage& reply, LeaderboardType type);
  // Brings nickname and level of the player's own rows up to date.
  void UpdateCurrentUser();
  // The player joined a team, or left it.
  void UpdateCurrentUserTeam(const PlayerTeam& team = {});

 private:
  std::vector<PlayersLeaderboardEntity> OwnRows() const;
};

}  // namespace game
