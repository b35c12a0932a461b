// Many attempts at levels, on all cores.
#pragma once

#include <map>
#include <vector>

#include "levels/level_meta_data.h"

namespace game {

// One attempt that went on until it was won or so many moves were spent.
struct LevelTry {
  int LevelNo;
  int Seed;
  int Moves;  // 0 when it was never won
  int Score;  // at the win, without what the moves left are worth
};

// Plays each level so often, with at most `moves` of it; the same attempts each time.
// Throws when a player crashes, and names the level.
std::vector<LevelTry> PlayOnAllCores(const std::map<int, LevelMetaData>& levels, int attempts,
                                     int (*moves)(const LevelMetaData& level));

// The value that so many in a hundred stay below; 0 when there are none.
int Percentile(std::vector<int>& values, int percent);

}  // namespace game
