// Leaderboard of the player and the Facebook friends who play the game.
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

// Row in the Facebook leaderboard: a friend or the player.
struct LeaderboardItemEntity : Entity {
  std::string FacebookId;
  std::string Name;  // on Facebook
  int Level = 0;     // highest level won
  int64_t TeamId = -1;
  std::string Badge;
  int Score = 0;
  std::string TeamName;
  std::string NickName;
  int CLScore = 0;  // best stage in the champions league
};

// The table "Leaderboard". Friends are added with the names from Facebook; the game server then provides
// their levels and scores.
class FacebookLeaderboardDAO : public GenericDao<LeaderboardItemEntity>,
                               public engine::SingleInstance<FacebookLeaderboardDAO> {
 public:
  FacebookLeaderboardDAO();

  // Returns all rows, sorted by the sum of level and league stage, highest first.
  std::vector<LeaderboardItemEntity> GetLeaderBoardEntries() const;
  // Returns the highest level of all friends; -1 if there are none or the player isn't connected to Facebook.
  int GetHighestFriendLevel() const;
  // Returns the number of friends, or -1 if the player isn't connected to Facebook.
  int GetFacebookFriendsCount() const;

  // Stores the names of friends by their Facebook ids. New friends start at level 0. `areAll`: whether the
  // list is complete. If so, all other rows except the player's are deleted.
  void BatchInsertOrUpdateFacebookName(const std::vector<std::pair<std::string, std::string>>& names,
                                       bool areAll);
  // Stores the friends' levels and scores. If the response contains a player who isn't a known friend,
  // changes nothing and returns false.
  bool UpdateFromBackend(const wire::GetFacebookLeaderboardResponseMessage& reply);

  // Updates or creates the player's own row. Does nothing if the player isn't connected to Facebook.
  void UpdateCurrentUser();
  // Updates the team in the player's own row. The default value means no team.
  void UpdateCurrentUserTeam(const PlayerTeam& team = {});
  // Updates the player's own row including the team. If `joinedTeam` is empty, the stored team is kept, as
  // the teams server may not have responded yet.
  void UpdateCurrentUserAndTeam(const std::optional<PlayerTeam>& joinedTeam);

  void Reset() { RemoveAll(); }

 private:
  std::optional<LeaderboardItemEntity> FindByFacebookId(const std::string& facebookId) const;
  void RemoveFormerFriends(const std::vector<std::pair<std::string, std::string>>& friends);
};

}  // namespace game
