#include "data/team_leaderboard_dao.h"

#include "data/sqlite_database.h"
#include "data/transaction.h"
#include "wire/leaderboard_messages.h"

namespace game {

TeamLeaderboardDAO::TeamLeaderboardDAO()
    : GenericDao("TeamLeaderboard", AutoIncrement,
                 {{"teamId", "INTEGER NOT NULL", &TeamLeaderboardItemEntity::TeamId},
                  {"name", "TEXT NOT NULL", &TeamLeaderboardItemEntity::Name},
                  {"count", "INTEGER NOT NULL", &TeamLeaderboardItemEntity::Count},
                  {"badge", "TEXT NOT NULL", &TeamLeaderboardItemEntity::Badge},
                  {"score", "INTEGER NOT NULL", &TeamLeaderboardItemEntity::Score},
                  {"orderId", "INTEGER NOT NULL", &TeamLeaderboardItemEntity::OrderId},
                  {"leaderboardType", "INTEGER DEFAULT 1", &TeamLeaderboardItemEntity::LeaderboardType,
                   "INTEGER DEFAULT 1"}}) {}  // type of the column when it is added to an old table

std::vector<TeamLeaderboardItemEntity> TeamLeaderboardDAO::GetLeaderBoardEntries(LeaderboardType type) const {
  return Find("where leaderboardType = ? order by score desc", {int(type)});
}

void TeamLeaderboardDAO::UpdateFromBackend(const wire::GetTeamLeaderboardResponseMessage& reply,
                                           LeaderboardType type) {
  Transaction changes(Rows().Database());
  Rows().Delete("where leaderboardType = ?", {int(type)});
  for (const wire::TeamLeaderboardEntryData& entry : reply.teamList) {
    TeamLeaderboardItemEntity team;
    team.TeamId = entry.id;
    team.Name = entry.name.value_or("");
    team.Count = entry.count;
    team.Badge = entry.badge.value_or("");
    team.Score = entry.score;
    team.OrderId = entry.order;
    team.LeaderboardType = int(type);
    CreateEntity(team);
  }
  changes.Commit();
}

bool TeamLeaderboardDAO::UpdateTeamScoreIfPossible(int64_t teamId, int score, LeaderboardType type) {
  return Rows().Database().ExecuteUpdate(
             "update TeamLeaderboard set score = ?2 where teamId = ?1 and leaderboardType = ?3 and score != "
             "?2",
             {teamId, score, int(type)}) > 0;
}

bool TeamLeaderboardDAO::UpdateTeamScoreIfPossibleInAllLeaderboards(int64_t teamId, int score) {
  const bool global = UpdateTeamScoreIfPossible(teamId, score, LeaderboardType::Global);
  const bool local = UpdateTeamScoreIfPossible(teamId, score, LeaderboardType::Local);
  return global || local;
}

void TeamLeaderboardDAO::UpdateUserTeamIfPossible(int64_t teamId, int level) {
  Rows().Database().ExecuteUpdate("update TeamLeaderboard set score = score + ? where teamId = ?",
                                  {level, teamId});
}

}  // namespace game
