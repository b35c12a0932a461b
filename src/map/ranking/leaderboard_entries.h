// Rows of the leaderboards of players, teams and Facebook friends.
#pragma once

#include "data/facebook_leaderboard_dao.h"
#include "data/players_leaderboard_dao.h"
#include "data/team_leaderboard_dao.h"
#include "engine/object.h"
#include "map/ranking/leaderboard_entry.h"

namespace game {

class FriendPicture;

class PlayersLeaderboardEntry : public LeaderboardEntry {
 public:
  static constexpr const char* DefaultNickName = "Blaster";
  void SetContent(const LeaderboardScrollItemData<PlayersLeaderboardEntity>& data);
};

class TeamLeaderboardEntry : public LeaderboardEntry {
 public:
  void SetContent(const LeaderboardScrollItemData<TeamLeaderboardItemEntity>& data);
};

// Shows a Facebook friend and the next level that they will play.
class FacebookLeaderboardEntry : public LeaderboardEntry {
 public:
  void Describe(engine::Fields& fields) override;
  void SetContent(const LeaderboardScrollItemData<LeaderboardItemEntity>& data);

  engine::Link<FriendPicture> Avatar;
};

}  // namespace game
