// The two kinds of leaderboards.
#pragma once

namespace game {

// Kinds of leaderboards. Their numeric values are stored in each row of a leaderboard.
enum class LeaderboardType {
  Global = 1,
  Local = 2,  // the player's country
};

}  // namespace game
