// Leaderboards of the best teams.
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
  int Score = 0;  // sum of the members' levels
  int OrderId = 0;
  int LeaderboardType = 1;
};

// The table "TeamLeaderboard". The server sends complete lists. In between, the game updates the scores that
// it learns about.
class TeamLeaderboardDAO : public GenericDao<TeamLeaderboardItemEntity>,
                           public engine::SingleInstance<TeamLeaderboardDAO> {
 public:
  TeamLeaderboardDAO();

  // Returns the global or the local leaderboard, the best teams first.
  std::vector<TeamLeaderboardItemEntity> GetLeaderBoardEntries(LeaderboardType type) const;
  // Replaces the global or the local leaderboard with the server's.
  void UpdateFromBackend(const wire::GetTeamLeaderboardResponseMessage& reply, LeaderboardType type);
  // Update a team's score in one leaderboard or in both. Return true if the score has changed.
  bool UpdateTeamScoreIfPossible(int64_t teamId, int score, LeaderboardType type);
  bool UpdateTeamScoreIfPossibleInAllLeaderboards(int64_t teamId, int score);
  // Called when the player joins or leaves a team. `level`: the player's contribution to the team's score,
  // negative when the player leaves.
  void UpdateUserTeamIfPossible(int64_t teamId, int level);
};

}  // namespace game
