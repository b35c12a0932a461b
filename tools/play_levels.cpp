// Plays the levels without a screen and tells how hard they are:
//   play_levels [ATTEMPTS [FIRST [LAST]]]
//
// One line a level: how many attempts in a hundred won with the moves that it has, the moves that the middle
// one of them had left, and the scores that 5, 40 and 75 in a hundred of them stayed below: a good start for
// the stars. Behind the bar stands how many moves it takes until 50, 60, 75 and 90 attempts in a hundred have
// won. An attempt goes on beyond the level's moves to find that out, up to three times as many.
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <map>
#include <vector>

#include "board/level.h"
#include "board/level_record.h"
#include "level_attempts.h"

namespace {

using namespace game;

constexpr int MostTimesTheMoves = 3;
void Report(int levelNo, const LevelMetaData& level, const std::vector<LevelTry>& attempts) {
  std::vector<int> moves, left, scores;
  for (const LevelTry& attempt : attempts) {
    if (attempt.LevelNo != levelNo) continue;
    moves.push_back(attempt.Moves > 0 ? attempt.Moves : 999);
    if (attempt.Moves == 0 || attempt.Moves > level.MoveCount) continue;
    left.push_back(level.MoveCount - attempt.Moves);
    scores.push_back(attempt.Score + left.back() * Level::SkipRocketScore);
  }
  const int won = moves.empty() ? 0 : int(100 * left.size() / moves.size());
  std::printf("%-20s %3d %% of %d  %2d left  %6d %6d %6d |", level.Name->c_str(), won, level.MoveCount,
              Percentile(left, 50), Percentile(scores, 5), Percentile(scores, 40), Percentile(scores, 75));
  for (int percent : {50, 60, 75, 90}) std::printf(" %3d", Percentile(moves, percent));
  std::printf("\n");
}

}  // namespace

int main(int count, char** arguments) try {
  const auto number = [&](int place, int usual) {
    return count > place ? std::atoi(arguments[place]) : usual;
  };
  const int attempts = number(1, 100), first = number(2, 1), last = number(3, count > 2 ? first : 10'000);
  std::map<int, LevelMetaData> levels;
  for (int no = first; no <= last; ++no) {
    const auto level = LoadLevelRecord(no);
    if (!level) break;
    levels[no] = *level;
  }
  const std::vector<LevelTry> all = PlayOnAllCores(
      levels, attempts, [](const LevelMetaData& level) { return level.MoveCount * MostTimesTheMoves; });
  for (const auto& [no, level] : levels) Report(no, level, all);
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
