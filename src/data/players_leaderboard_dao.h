// Stored copies of the server's player rankings: one for the whole world, one for the player's country.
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

// A player's row in the global or the local leaderboard.
struct PlayersLeaderboardEntity : Entity {
  std::string NickName;
  int64_t TeamId = -1;
  std::string TeamName;
  std::string Badge;
  int Score = 0;           // current level
  int CLScore = 0;         // best stage in the champions league
  int64_t UpdateTime = 0;  // if scores are equal, the earlier time ranks higher
  int64_t UserId = 0;
  int LeaderboardType = 1;
};

// The table "PlayersLeaderboard". The server sends complete lists. In between, the game updates the player's
// own rows.
class PlayersLeaderboardDAO : public GenericDao<PlayersLeaderboardEntity>,
                              public engine::SingleInstance<PlayersLeaderboardDAO> {
 public:
  PlayersLeaderboardDAO();

  // Returns the global or the local leaderboard, best player first.
  std::vector<PlayersLeaderboardEntity> GetLeaderBoardEntries(LeaderboardType type) const;
  // Replaces the stored global or local leaderboard with the one from the server.
  void UpdateFromBackend(const wire::GetPlayersLeaderboardResponseMessage& reply, LeaderboardType type);
  // Updates the nickname, level and league stage in the player's own rows.
  void UpdateCurrentUser();
  // Updates the team in the player's own rows. The default value means no team.
  void UpdateCurrentUserTeam(const PlayerTeam& team = {});

 private:
  std::vector<PlayersLeaderboardEntity> OwnRows() const;
};

}  // namespace game
