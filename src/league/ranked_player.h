// A player in the rankings of the league and the star tournament.
#pragma once

#include <cstdint>
#include <string>

#include "data/reward.h"

namespace game {

struct RankedPlayer {
  std::string NickName;
  bool IsCurrentUser = false;
  int Rank = 0;   // from 1
  int Score = 0;  // the player's stage, or stars
  Reward Prize;   // for this place
  // The player's team. Not shown in the league.
  int64_t TeamId = 0;
  std::string TeamName, TeamBadge;
};

}  // namespace game
