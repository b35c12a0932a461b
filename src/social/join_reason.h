// How a player comes to join a team, for analytics.
#pragma once

#include <optional>

namespace game {

struct JoinReason {
  static constexpr const char *JOIN = "Join", *CHANGE = "Change", *CREATE = "Create", *ACCEPT = "Accept";
  // Where the team was seen.
  enum JoinReferral {
    REF_SUGGESTED,
    REF_SEARCH,
    REF_FRIEND_LEADERBOARD,
    REF_TEAM_LEADERBOARD,
    REF_PLAYER_LEADERBOARD,
    REF_STAR_LEADERBOARD,
    REF_JOIN_BACK,
    REF_TEAM_TOURNAMENT
  };

  // None when nobody asked for it: the player's own team is joined anew with each connection.
  const char* JoinType = nullptr;
  std::optional<int> Referral{};
};

}  // namespace game
