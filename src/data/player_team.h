// A player's team as shown in the leaderboards.
#pragma once

#include <cstdint>
#include <string>

namespace game {

// The team of a player. The default values mean no team.
struct PlayerTeam {
  int64_t Id = -1;
  std::string Name;
  std::string Badge;
};

}  // namespace game
