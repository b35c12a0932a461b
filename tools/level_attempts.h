// Plays many attempts at levels, on all cores.
#pragma once

#include <map>
#include <vector>

#include "levels/level_meta_data.h"

namespace game {

// One attempt, played until it was won, no moves were left, or several taps in a row had no effect.
struct AttemptResult {
  int LevelNo;
  int Seed;
  int MovesToWin;  // 0 if the attempt wasn't won
  int Score;       // at the win, without the points for remaining moves
};

// Plays each level `attempts` times, with at most `getMaxMoves(level)` moves. Repeated calls play the same
// attempts. Throws if a worker process crashes, and names the level.
std::vector<AttemptResult> PlayOnAllCores(const std::map<int, LevelMetaData>& levels, int attempts,
                                          int (*getMaxMoves)(const LevelMetaData& level));

// Returns the value below which `percent` per cent of the values lie; 0 if there are no values.
int Percentile(std::vector<int>& values, int percent);

}  // namespace game
