#include "map/ranking/leaderboard_entries.h"

#include "data/user_id_helper.h"
#include "engine/fields.h"
#include "social/friends/fb_friends_manager.h"
#include "social/friends/friend_picture.h"

namespace game {
namespace {
const engine::Register<PlayersLeaderboardEntry> players{"PlayersLeaderboardEntry"};
const engine::Register<TeamLeaderboardEntry> teams{"TeamLeaderboardEntry"};
const engine::Register<FacebookLeaderboardEntry> friends{"FacebookLeaderboardEntry"};
}  // namespace

void PlayersLeaderboardEntry::SetContent(const LeaderboardScrollItemData<PlayersLeaderboardEntity>& data) {
  const PlayersLeaderboardEntity& player = data.Entity;
  ShowRow(data.OrderNo, player.NickName.empty() ? DefaultNickName : player.NickName,
          player.UserId == UserIdHelper::Instance()->UserId, player.Score);
  ShowTeam(player.TeamId, player.TeamName, player.Badge);
  ShowLeagueStage(player.CLScore);
}

void TeamLeaderboardEntry::SetContent(const LeaderboardScrollItemData<TeamLeaderboardItemEntity>& data) {
  const TeamLeaderboardItemEntity& team = data.Entity;
  ShowRow(data.OrderNo, team.Name, team.TeamId == UserIdHelper::Instance()->TeamId(), team.Score);
  ShowTeam(team.TeamId, team.Name, team.Badge);
}

void FacebookLeaderboardEntry::Describe(engine::Fields& fields) {
  LeaderboardEntry::Describe(fields);
  fields("Avatar", Avatar);
}

void FacebookLeaderboardEntry::SetContent(const LeaderboardScrollItemData<LeaderboardItemEntity>& data) {
  const LeaderboardItemEntity& entry = data.Entity;
  ShowRow(data.OrderNo,
          entry.NickName.empty() ? FBFriendsManager::FormatFacebookName(entry.Name) : entry.NickName,
          entry.FacebookId == UserIdHelper::Instance()->FacebookId, entry.Level + 1);
  ShowTeam(entry.TeamId, entry.TeamName, entry.Badge);
  ShowLeagueStage(entry.CLScore);
  Avatar->Show(entry.FacebookId);
}

}  // namespace game
