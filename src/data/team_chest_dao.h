// State of the team chest, which a team fills with stars.
#pragma once

#include <string>

#include "data/generic_dao.h"
#include "engine/per_run.h"

namespace wire {
struct TcStatusResponseMessage;
}

namespace game {

// Stars of one member, or of the whole team. If CurrentStarCount is higher than LastStarCount, the increase
// hasn't been shown yet.
struct TeamChestEntity : Entity {
  int64_t UserId = 0;    // in the team's row: the negative event id
  std::string NickName;  // in the team's row: its name
  int LastStarCount = 0;
  int CurrentStarCount = 0;
  int Status = 0;  // 1 if the member has claimed the reward; in the team's row: status of the event
};

// The table "TeamChest", with one row for the player's team and one for each of its members.
class TeamChestDao : public GenericDao<TeamChestEntity>, public engine::RunService<TeamChestDao> {
 public:
  TeamChestDao();

  // Returns the team's row.
  std::optional<TeamChestEntity> GetTeamChestEntity(int64_t eventId) const;
  // Returns the members' rows, most stars first.
  std::vector<TeamChestEntity> GetTeamChestMembers(int64_t eventId) const;

  // Replaces all rows with the server's data. Keeps the team's LastStarCount, so that the dialog still shows
  // an increase.
  void UpdateAllFromBackend(const wire::TcStatusResponseMessage& reply);
  // Adds stars to the member and to the team.
  void IncrementUserStarCount(int64_t userId, int64_t eventId, int starCount);
  void UpdateUserStatus(int64_t userId, int status);
  void UpdateNickName(int64_t userId, const std::string& nickName);
  // Records that all increases in star counts have been shown.
  void UpdateLastStarCountsWithCurrentOnes();
};

}  // namespace game
