// How and where a player has joined a team, for analytics.
#pragma once

#include <optional>

namespace game {

struct JoinReason {
  static constexpr const char *JOIN = "Join", *CHANGE = "Change", *CREATE = "Create", *ACCEPT = "Accept";
  // Where the player found the team.
  enum JoinReferral : int {
    REF_SUGGESTED,
    REF_SEARCH,
    REF_FRIEND_LEADERBOARD,
    REF_TEAM_LEADERBOARD,
    REF_PLAYER_LEADERBOARD,
    REF_STAR_LEADERBOARD,
    REF_JOIN_BACK,
    REF_TEAM_TOURNAMENT
  };

  // How the player joined: one of the constants above, or null if the game has rejoined the player's own team
  // after a login.
  const char* JoinType = nullptr;
  std::optional<JoinReferral> Referral{};
};

}  // namespace game
