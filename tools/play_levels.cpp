// Plays the levels without a screen and reports how hard they are:
//   play_levels [ATTEMPTS [FIRST [LAST]]]
//
// Each level has one line: the percentage of attempts that won with the level's moves, the median number of
// moves left after a win, and the percentages of wins with zero, one, two and three stars. After the "|" are
// the numbers of moves with which 50, 60, 75 and 90 % of the attempts have won. To determine these numbers,
// attempts continue beyond the level's moves, up to three times as many.
//
// The tool plays without tutorials. In levels 1 to 5, a tutorial makes the first moves, so real players win
// more stars there than reported.
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <map>
#include <vector>

#include "board/level.h"
#include "level_attempts.h"
#include "levels/level_record.h"

namespace {

using namespace game;

constexpr int MaxMoveFactor = 3;
void Report(int levelNo, const LevelMetaData& level, const std::vector<AttemptResult>& attempts) {
  std::vector<int> moves, left;
  int wins[4] = {};  // by number of stars
  for (const AttemptResult& attempt : attempts) {
    if (attempt.LevelNo != levelNo) continue;
    moves.push_back(attempt.MovesToWin > 0 ? attempt.MovesToWin : 999);
    if (attempt.MovesToWin == 0 || attempt.MovesToWin > level.MoveCount) continue;
    left.push_back(level.MoveCount - attempt.MovesToWin);
    const int score = attempt.Score + left.back() * Level::SkipRocketScore;
    ++wins[std::ranges::count_if(level.Stars, [&](int minScore) { return score >= minScore; })];
  }
  const int won = moves.empty() ? 0 : int(100 * left.size() / moves.size());
  std::printf("%-20s %3d %% of %d  %2d left  stars", level.Name->c_str(), won, level.MoveCount,
              Percentile(left, 50));
  for (int share : wins) std::printf(" %3d", int(100 * share / std::max(int(left.size()), 1)));
  std::printf(" |");
  for (int percent : {50, 60, 75, 90}) std::printf(" %3d", Percentile(moves, percent));
  std::printf("\n");
}

}  // namespace

int main(int count, char** arguments) try {
  const auto number = [&](int index, int defaultValue) {
    return count > index ? std::atoi(arguments[index]) : defaultValue;
  };
  const int attempts = number(1, 100), first = number(2, 1), last = number(3, count > 2 ? first : 10'000);
  std::map<int, LevelMetaData> levels;
  for (int no = first; no <= last; ++no) {
    const auto level = LoadLevelRecord(no);
    if (!level) break;
    levels[no] = *level;
  }
  if (attempts < 1 || levels.empty()) {
    std::fputs("usage: play_levels [ATTEMPTS [FIRST [LAST]]]\n", stderr);
    return 2;
  }
  const std::vector<AttemptResult> all = PlayOnAllCores(
      levels, attempts, [](const LevelMetaData& level) { return level.MoveCount * MaxMoveFactor; });
  for (const auto& [no, level] : levels) Report(no, level, all);
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
