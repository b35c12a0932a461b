// What the leaderboards show of a player's team.
#pragma once

#include <cstdint>
#include <string>

namespace game {

// As it is at first: no team.
struct PlayerTeam {
  int64_t Id = -1;
  std::string Name;
  std::string Badge;
};

}  // namespace game
