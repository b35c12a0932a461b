#include "data/facebook_leaderboard_dao.h"

#include <algorithm>
#include <set>

#include "data/level_helper.h"
#include "data/sqlite_database.h"
#include "data/transaction.h"
#include "data/user_id_helper.h"
#include "shell/log_manager.h"
#include "wire/leaderboard_messages.h"

namespace game {

FacebookLeaderboardDAO::FacebookLeaderboardDAO()
    : GenericDao("Leaderboard", AutoIncrement,
                 {{"facebookId", "TEXT NOT NULL", &LeaderboardItemEntity::FacebookId},
                  {"name", "TEXT NOT NULL", &LeaderboardItemEntity::Name},
                  {"level", "INTEGER NOT NULL", &LeaderboardItemEntity::Level},
                  {"teamId", "INTEGER NOT NULL", &LeaderboardItemEntity::TeamId},
                  {"badge", "TEXT NOT NULL", &LeaderboardItemEntity::Badge},
                  {"score", "INTEGER NOT NULL", &LeaderboardItemEntity::Score},
                  {"teamName", "TEXT NOT NULL", &LeaderboardItemEntity::TeamName, "TEXT"},
                  {"nickName", "TEXT NOT NULL", &LeaderboardItemEntity::NickName, "TEXT"},
                  {"clScore", "INTEGER NOT NULL DEFAULT(0)", &LeaderboardItemEntity::CLScore,
                   "INTEGER NOT NULL DEFAULT(0)"}}) {}

std::vector<LeaderboardItemEntity> FacebookLeaderboardDAO::GetLeaderBoardEntries() const {
  return Find("order by level + clScore desc, level desc, clScore desc, name");
}

std::optional<LeaderboardItemEntity> FacebookLeaderboardDAO::FindByFacebookId(
    const std::string& facebookId) const {
  return FindFirst("where facebookId = ?", {facebookId});
}

int FacebookLeaderboardDAO::GetHighestFriendLevel() const {
  const UserIdHelper& user = *UserIdHelper::Instance();
  if (!user.IsConnectedToFb()) return -1;
  const auto highest = FindFirst("where facebookId != ? order by level desc limit 1", {user.FacebookId});
  return highest ? highest->Level : -1;
}

int FacebookLeaderboardDAO::GetFacebookFriendsCount() const {
  const UserIdHelper& user = *UserIdHelper::Instance();
  return user.IsConnectedToFb() ? Rows().Count("where facebookId != ?", {user.FacebookId}) : -1;
}

void FacebookLeaderboardDAO::BatchInsertOrUpdateFacebookName(
    const std::vector<std::pair<std::string, std::string>>& names, bool areAll) {
  Transaction changes(Rows().Database());
  if (areAll) RemoveFormerFriends(names);
  for (const auto& [facebookId, name] : names) {
    LeaderboardItemEntity item = FindByFacebookId(facebookId).value_or(LeaderboardItemEntity{{}, facebookId});
    item.Name = name;
    CreateOrUpdate(item);
  }
  changes.Commit();
}

// Deletes all rows except the player's and those of the current friends.
void FacebookLeaderboardDAO::RemoveFormerFriends(
    const std::vector<std::pair<std::string, std::string>>& friends) {
  std::set<std::string> kept = {UserIdHelper::Instance()->FacebookId};
  for (const auto& [facebookId, name] : friends) kept.insert(facebookId);
  for (const LeaderboardItemEntity& row : GetLeaderBoardEntries())
    if (!kept.contains(row.FacebookId)) DeleteEntity(*row.Id);
}

bool FacebookLeaderboardDAO::UpdateFromBackend(const wire::GetFacebookLeaderboardResponseMessage& reply) {
  std::vector<LeaderboardItemEntity> items;
  for (const wire::FacebookLeaderboardEntry& entry : reply.leaderboard) {
    const std::optional<LeaderboardItemEntity> known = FindByFacebookId(entry.facebookId.value_or(""));
    if (!known) {
      LogManager::Error(LogTags::LeaderBoardDao,
                        "The friends' leaderboard contains a player who is not a friend.");
      return false;
    }
    LeaderboardItemEntity& item = items.emplace_back(*known);
    item.Level = entry.level;
    item.TeamId = entry.teamId;
    item.Badge = entry.badge.value_or("");
    item.Score = entry.score;
    item.TeamName = entry.teamName;
    item.NickName = entry.nickname;
    item.CLScore = entry.clScore;
  }
  Transaction changes(Rows().Database());
  for (const LeaderboardItemEntity& item : items) UpdateEntity(item);
  changes.Commit();
  return true;
}

void FacebookLeaderboardDAO::UpdateCurrentUser() {
  const UserIdHelper& user = *UserIdHelper::Instance();
  if (!user.IsConnectedToFb()) return;
  LeaderboardItemEntity own =
      FindByFacebookId(user.FacebookId).value_or(LeaderboardItemEntity{{}, user.FacebookId});
  if (!own.Id) own.Badge = "none";
  own.Name = user.FacebookName.empty() ? " " : user.FacebookName;  // a blank if the name isn't known
  own.NickName = user.NickName();
  own.Level = LevelHelper::Instance()->GetHighestLevelUserWon();
  own.CLScore = std::max(own.CLScore, LevelHelper::Instance()->LeagueStage());
  CreateOrUpdate(own);
}

void FacebookLeaderboardDAO::UpdateCurrentUserTeam(const PlayerTeam& team) {
  const UserIdHelper& user = *UserIdHelper::Instance();
  if (!user.IsConnectedToFb()) return;
  std::optional<LeaderboardItemEntity> own = FindByFacebookId(user.FacebookId);
  if (!own) return;
  own->TeamId = team.Id;
  own->TeamName = team.Name;
  own->Badge = team.Badge;
  UpdateEntity(*own);
}

void FacebookLeaderboardDAO::UpdateCurrentUserAndTeam(const std::optional<PlayerTeam>& joinedTeam) {
  UpdateCurrentUser();
  if (joinedTeam) UpdateCurrentUserTeam(*joinedTeam);
}

}  // namespace game
