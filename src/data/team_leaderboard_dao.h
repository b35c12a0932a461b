// Stored copies of the server's team rankings: one for the whole world, one for the player's country.
#pragma once

#include <string>

#include "data/generic_dao.h"
#include "data/leaderboard_type.h"
#include "engine/per_run.h"

namespace wire {
struct GetTeamLeaderboardResponseMessage;
}

namespace game {

// A team's row in the global or the local leaderboard.
struct TeamLeaderboardItemEntity : Entity {
  int64_t TeamId = 0;
  std::string Name;
  int Count = 0;  // number of members
  std::string Badge;
  int Score = 0;  // sum of the members' levels and league stages
  int OrderId = 0;
  int LeaderboardType = 1;
};

// The table "TeamLeaderboard". The server sends complete lists. In between, the game updates a team's score
// when the player views, joins or leaves the team.
class TeamLeaderboardDAO : public GenericDao<TeamLeaderboardItemEntity>,
                           public engine::SingleInstance<TeamLeaderboardDAO> {
 public:
  TeamLeaderboardDAO();

  // Returns the global or the local leaderboard, best team first.
  std::vector<TeamLeaderboardItemEntity> GetLeaderBoardEntries(LeaderboardType type) const;
  // Replaces the stored global or local leaderboard with the one from the server.
  void UpdateFromBackend(const wire::GetTeamLeaderboardResponseMessage& reply, LeaderboardType type);
  // Update a team's score in one leaderboard or in both. Return true if the score has changed.
  bool UpdateTeamScoreIfPossible(int64_t teamId, int score, LeaderboardType type);
  bool UpdateTeamScoreIfPossibleInAllLeaderboards(int64_t teamId, int score);
  // Called when the player joins or leaves a team. Adds `level` to the team's score in both leaderboards.
  // When the player leaves, `level` is negative.
  void UpdateUserTeamIfPossible(int64_t teamId, int level);
};

}  // namespace game
