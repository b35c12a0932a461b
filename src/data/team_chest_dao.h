// The chest that a team fills with stars.
#pragma once

#include <string>

#include "data/generic_dao.h"
#include "engine/per_run.h"

namespace wire {
struct TcStatusResponseMessage;
}

namespace game {

// What one member has put in, or the whole team. While both counts differ, the growth is still to be shown.
struct TeamChestEntity : Entity {
  int64_t UserId = 0;    // of the team's own row: the event's id, negative
  std::string NickName;  // or the team's name
  int LastStarCount = 0;
  int CurrentStarCount = 0;
  int Status = 0;  // 1 when the member has the reward; of the team's own row: how the event stands
};

// The table "TeamChest", which holds one team.
class TeamChestDao : public GenericDao<TeamChestEntity>, public engine::RunService<TeamChestDao> {
 public:
  TeamChestDao();

  // The team's own row.
  std::optional<TeamChestEntity> GetTeamChestEntity(int64_t eventId) const;
  // Its members, those with the most stars first.
  std::vector<TeamChestEntity> GetTeamChestMembers(int64_t eventId) const;

  // Puts what the server says in place of all rows. What of the team's stars was not shown yet is kept.
  void UpdateAllFromBackend(const wire::TcStatusResponseMessage& reply);
  // Adds stars to the member and to the team.
  void IncrementUserStarCount(int64_t userId, int64_t eventId, int starCount);
  void UpdateUserStatus(int64_t userId, int status);
  void UpdateNickName(int64_t userId, const std::string& nickName);
  // All growth has been shown.
  void UpdateLastStarCountsWithCurrentOnes();
};

}  // namespace game
