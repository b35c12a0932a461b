// The two lists of each leaderboard.
#pragma once

namespace game {

// Stored with every row.
enum class LeaderboardType {
  Global = 1,
  Local = 2,  // the player's country
};

}  // namespace game
