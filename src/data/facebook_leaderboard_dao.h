// The player among the Facebook friends who play the game.
#pragma once

#include <optional>
#include <string>
#include <utility>

#include "data/generic_dao.h"
#include "data/player_team.h"
#include "engine/per_run.h"

namespace wire {
struct GetFacebookLeaderboardResponseMessage;
}

namespace game {

// One friend, or the player.
struct LeaderboardItemEntity : Entity {
  std::string FacebookId;
  std::string Name;  // at Facebook
  int Level = 0;     // the highest won
  int64_t TeamId = -1;
  std::string Badge;
  int Score = 0;
  std::string TeamName;
  std::string NickName;
  int CLScore = 0;  // the best stage of the champions league
};

// The table "Leaderboard". Friends come in by their names; the server then says how far they are.
class FacebookLeaderboardDAO : public GenericDao<LeaderboardItemEntity>,
                               public engine::SingleInstance<FacebookLeaderboardDAO> {
 public:
  FacebookLeaderboardDAO();

  // Everybody, the farthest first.
  std::vector<LeaderboardItemEntity> GetLeaderBoardEntries() const;
  // The highest level of a friend; -1 without friends or without Facebook.
  int GetHighestFriendLevel() const;
  // -1 without Facebook.
  int GetFacebookFriendsCount() const;

  // Takes over the names of friends, by their ids. New ones begin at level 0. When these are all friends,
  // nobody else stays but the player.
  void BatchInsertOrUpdateFacebookName(const std::vector<std::pair<std::string, std::string>>& names,
                                       bool areAll);
  // Takes over how far the friends are. Nothing changes, and false is the answer, when one of them is
  // unknown.
  bool UpdateFromBackend(const wire::GetFacebookLeaderboardResponseMessage& reply);

  // Brings the player's own row up to date, and makes it when it is missing. Nothing happens without
  // Facebook.
  void UpdateCurrentUser();
  // The player joined a team, or left it.
  void UpdateCurrentUserTeam(const PlayerTeam& team = {});
  // Both at once. Without a team, the stored one stays: the teams server may just not have told yet.
  void UpdateCurrentUserAndTeam(const std::optional<PlayerTeam>& joinedTeam);

  void Reset() { RemoveAll(); }

 private:
  std::optional<LeaderboardItemEntity> FindByFacebookId(const std::string& facebookId) const;
};

}  // namespace game
