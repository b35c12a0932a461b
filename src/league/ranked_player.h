// A player in the lists of the league and of the star tournament.
#pragma once

#include <cstdint>
#include <string>

#include "data/reward.h"

namespace game {

struct RankedPlayer {
  std::string NickName;
  bool IsCurrentUser = false;
  int Rank = 0;   // from 1
  int Score = 0;  // the stage that the player plays, or stars
  Reward Prize;   // for this place
  // In the league, teams aren't shown.
  int64_t TeamId = 0;
  std::string TeamName, TeamBadge;
};

}  // namespace game
