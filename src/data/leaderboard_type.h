// Whether a leaderboard covers the whole world or only the player's country.
#pragma once

namespace game {

// Region of a leaderboard. The numeric value is stored in each row of the leaderboard.
enum class LeaderboardType {
  Global = 1,
  Local = 2,  // the player's country
};

}  // namespace game
