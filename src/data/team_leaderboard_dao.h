// The best teams.
#pragma once

#include <string>

#include "data/generic_dao.h"
#include "data/leaderboard_type.h"
#include "engine/per_run.h"

namespace wire {
struct GetTeamLeaderboardResponseMessage;
}

namespace game {

// A team's place in one of the two lists.
struct TeamLeaderboardItemEntity : Entity {
  int64_t TeamId = 0;
  std::string Name;
  int Count = 0;  // of members
  std::string Badge;
  int Score = 0;  // the levels of all members together
  int OrderId = 0;
  int LeaderboardType = 1;
};

// The table "TeamLeaderboard". The server sends whole lists; in between, the scores of teams change with what
// is heard of them.
class TeamLeaderboardDAO : public GenericDao<TeamLeaderboardItemEntity>,
                           public engine::SingleInstance<TeamLeaderboardDAO> {
 public:
  TeamLeaderboardDAO();

  // One list, the best first.
  std::vector<TeamLeaderboardItemEntity> GetLeaderBoardEntries(LeaderboardType type) const;
  // Puts the server's list in place of the old one.
  void UpdateFromBackend(const wire::GetTeamLeaderboardResponseMessage& reply, LeaderboardType type);
  // Takes over a team's score in one list, or in both. True when something changed.
  bool UpdateTeamScoreIfPossible(int64_t teamId, int score, LeaderboardType type);
  bool UpdateTeamScoreIfPossibleInAllLeaderboards(int64_t teamId, int score);
  // Adds what a player brings into the team, or takes along (negative).
  void UpdateUserTeamIfPossible(int64_t teamId, int level);
};

}  // namespace game
