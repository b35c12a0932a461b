#include "data/team_chest_dao.h"

#include "data/sqlite_database.h"
#include "data/transaction.h"
#include "wire/team_chest_messages.h"

namespace game {
namespace {

// Returns the value that marks the team's row in the column "userId". It is negative, unlike the ids of the
// members.
int64_t TeamRowId(int64_t eventId) { return -eventId; }

}  // namespace

TeamChestDao::TeamChestDao()
    : GenericDao("TeamChest", GivenId,
                 {{"userId", "INTEGER NOT NULL", &TeamChestEntity::UserId},
                  {"nickName", "TEXT NOT NULL", &TeamChestEntity::NickName},
                  {"lastStarCount", "INTEGER NOT NULL", &TeamChestEntity::LastStarCount},
                  {"currentStarCount", "INTEGER NOT NULL", &TeamChestEntity::CurrentStarCount},
                  {"status", "INTEGER", &TeamChestEntity::Status}}) {}

std::optional<TeamChestEntity> TeamChestDao::GetTeamChestEntity(int64_t eventId) const {
  return FindFirst("where userId = ?", {TeamRowId(eventId)});
}

std::vector<TeamChestEntity> TeamChestDao::GetTeamChestMembers(int64_t eventId) const {
  return Find("where userId != ? order by currentStarCount desc", {TeamRowId(eventId)});
}

void TeamChestDao::UpdateAllFromBackend(const wire::TcStatusResponseMessage& reply) {
  Transaction changes(Rows().Database());
  const std::optional<TeamChestEntity> oldTeam = GetTeamChestEntity(reply.eventId);
  RemoveAll();

  TeamChestEntity team{{}, TeamRowId(reply.eventId)};
  if (reply.teamInfo) team.NickName = reply.teamInfo->name.value_or("");
  team.LastStarCount = oldTeam ? oldTeam->LastStarCount : reply.progress;
  team.CurrentStarCount = reply.progress;
  team.Status = reply.status;
  CreateEntity(team);

  for (const wire::TeamMemberInfo& info : reply.teamMembers) {
    TeamChestEntity member{{}, info.Id, info.nick.value_or("")};
    for (const wire::TcMemberInfo& chestInfo : reply.chestMembers) {  // the last entry for a member counts
      if (chestInfo.id != info.Id) continue;
      member.LastStarCount = member.CurrentStarCount = chestInfo.progress;
      member.Status = chestInfo.claimed;
    }
    CreateEntity(member);
  }
  changes.Commit();
}

void TeamChestDao::IncrementUserStarCount(int64_t userId, int64_t eventId, int starCount) {
  Rows().Database().ExecuteUpdate(
      "update TeamChest set currentStarCount = currentStarCount + ? where userId in (?, ?)",
      {starCount, userId, TeamRowId(eventId)});
}

void TeamChestDao::UpdateUserStatus(int64_t userId, int status) {
  Rows().Database().ExecuteUpdate("update TeamChest set status = ? where userId = ?", {status, userId});
}

void TeamChestDao::UpdateNickName(int64_t userId, const std::string& nickName) {
  Rows().Database().ExecuteUpdate("update TeamChest set nickName = ? where userId = ?", {nickName, userId});
}

void TeamChestDao::UpdateLastStarCountsWithCurrentOnes() {
  Rows().Database().ExecuteUpdate("update TeamChest set lastStarCount = currentStarCount");
}

}  // namespace game
