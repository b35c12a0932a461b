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
  const std::string name = player.NickName.empty() ? DefaultNickName : player.NickName;
  const bool isOwn = player.UserId == UserIdHelper::Instance()->UserId;
  ShowRow(data.OrderNo, name, isOwn, player.Score);
  ShowTeam(player.TeamId, player.TeamName, player.Badge);
  ShowLeagueStage(player.CLScore);
}

void TeamLeaderboardEntry::SetContent(const LeaderboardScrollItemData<TeamLeaderboardItemEntity>& data) {
  const TeamLeaderboardItemEntity& team = data.Entity;
  const bool isOwn = team.TeamId == UserIdHelper::Instance()->TeamId();
  ShowRow(data.OrderNo, team.Name, isOwn, team.Score);
  ShowTeam(team.TeamId, team.Name, team.Badge);
}

void FacebookLeaderboardEntry::Describe(engine::Fields& fields) {
  LeaderboardEntry::Describe(fields);
  fields("Avatar", Avatar);
}

void FacebookLeaderboardEntry::SetContent(const LeaderboardScrollItemData<LeaderboardItemEntity>& data) {
  const LeaderboardItemEntity& player = data.Entity;
  const std::string name =
      player.NickName.empty() ? FBFriendsManager::FormatFacebookName(player.Name) : player.NickName;
  const bool isOwn = player.FacebookId == UserIdHelper::Instance()->FacebookId;
  const int nextLevel = player.Level + 1;
  ShowRow(data.OrderNo, name, isOwn, nextLevel);
  ShowTeam(player.TeamId, player.TeamName, player.Badge);
  ShowLeagueStage(player.CLScore);
  Avatar->Show(player.FacebookId);
}

}  // namespace game
