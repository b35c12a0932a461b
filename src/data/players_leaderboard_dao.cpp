#include "data/players_leaderboard_dao.h"

#include <algorithm>

#include "data/level_helper.h"
#include "data/transaction.h"
#include "data/user_id_helper.h"
#include "wire/leaderboard_messages.h"

namespace game {

PlayersLeaderboardDAO::PlayersLeaderboardDAO()
    : GenericDao("PlayersLeaderboard", AutoIncrement,
                 {{"nickName", "TEXT NOT NULL", &PlayersLeaderboardEntity::NickName},
                  {"teamId", "INTEGER NOT NULL", &PlayersLeaderboardEntity::TeamId},
                  {"teamName", "TEXT NOT NULL", &PlayersLeaderboardEntity::TeamName},
                  {"badge", "TEXT NOT NULL", &PlayersLeaderboardEntity::Badge},
                  {"score", "INTEGER NOT NULL", &PlayersLeaderboardEntity::Score},
                  {"clScore", "INTEGER NOT NULL DEFAULT(0)", &PlayersLeaderboardEntity::CLScore},
                  {"updateTime", "INTEGER NOT NULL", &PlayersLeaderboardEntity::UpdateTime},
                  {"userId", "INTEGER NOT NULL", &PlayersLeaderboardEntity::UserId},
                  {"leaderboardType", "INTEGER DEFAULT 1", &PlayersLeaderboardEntity::LeaderboardType,
                   "INTEGER DEFAULT 1"}}) {}  // type of the column when it is added to an old table

std::vector<PlayersLeaderboardEntity> PlayersLeaderboardDAO::GetLeaderBoardEntries(
    LeaderboardType type) const {
  return Find("where leaderboardType = ? order by score + clScore desc, score desc, clScore desc, updateTime",
              {int(type)});
}

void PlayersLeaderboardDAO::UpdateFromBackend(const wire::GetPlayersLeaderboardResponseMessage& reply,
                                              LeaderboardType type) {
  Transaction changes(Rows().Database());
  Rows().Delete("where leaderboardType = ?", {int(type)});
  for (const wire::PlayersLeaderboardEntry& entry : reply.leaderboard) {
    PlayersLeaderboardEntity player;
    player.NickName = entry.nickname.value_or("");
    player.TeamId = entry.teamId;
    player.TeamName = entry.teamName.value_or("");
    player.Badge = entry.teamBadge.value_or("");
    player.Score = entry.score;
    player.CLScore = entry.clScore;
    player.UpdateTime = entry.updateTime;
    player.UserId = entry.userId;
    player.LeaderboardType = int(type);
    CreateEntity(player);
  }
  if (!reply.leaderboard.empty()) UpdateCurrentUser();
  changes.Commit();
}

std::vector<PlayersLeaderboardEntity> PlayersLeaderboardDAO::OwnRows() const {
  return Find("where userId = ?", {UserIdHelper::Instance()->UserId});
}

void PlayersLeaderboardDAO::UpdateCurrentUser() {
  for (PlayersLeaderboardEntity& own : OwnRows()) {
    own.NickName = UserIdHelper::Instance()->NickName();
    own.Score = LevelHelper::Instance()->GetHighestLevelUserWon() + 1;
    own.CLScore = std::max(own.CLScore, LevelHelper::Instance()->LeagueStage());
    UpdateEntity(own);
  }
}

void PlayersLeaderboardDAO::UpdateCurrentUserTeam(const PlayerTeam& team) {
  for (PlayersLeaderboardEntity& own : OwnRows()) {
    own.TeamId = team.Id;
    own.TeamName = team.Name;
    own.Badge = team.Badge;
    UpdateEntity(own);
  }
}

}  // namespace game
