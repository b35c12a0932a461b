// Plays the levels without a screen and tells how hard they are:
//   play_levels [ATTEMPTS [FIRST [LAST]]]
//
// One line a level: how many attempts in a hundred won with the moves that it has, the moves that the middle
// one of them had left, and the scores that 5, 40 and 75 in a hundred of them stayed below: a good start for
// the stars. Behind the bar stands how many moves it takes until 50, 60, 75 and 90 attempts in a hundred have
// won. An attempt goes on beyond the level's moves to find that out, up to three times as many.
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <thread>
#include <vector>

#include "board/cell.h"
#include "board/level.h"
#include "board/level_record.h"
#include "level_player.h"
#include "support/board_bench.h"

namespace {

using namespace game;

constexpr int MostTimesTheMoves = 3;
constexpr int FramesOfAShuffle = 120;

struct Attempt {
  int LevelNo, Moves, Score;  // Moves is 0 when it was never won
};

// Until nothing moves or the level is won: what comes then is only for show.
void StepUntilNextMove(BoardBench& bench) {
  constexpr int tooLong = 60 * 60;
  for (int i = 0, calm = 0; calm < 2 && !bench.Level().LevelWon; ++i) {
    if (i == tooLong) throw std::runtime_error("the board never gets calm: " + bench.Holds());
    bench.Step();
    calm = bench.Calm() ? calm + 1 : 0;
  }
}

Attempt Play(int levelNo, LevelMetaData level, int seed) {
  level.MoveCount *= MostTimesTheMoves;
  BoardBench bench(level, levelNo, uint64_t(seed));
  LevelPlayer player{unsigned(seed)};
  StepUntilNextMove(bench);
  for (int vain = 0; !bench.Level().LevelWon && bench.MovesLeft() > 0 && vain < 5;) {
    const int movesLeft = bench.MovesLeft();
    if (const Cell* cell = player.ChooseCell(bench.Level()))
      bench.Tap(cell->X, cell->Y);
    else
      bench.Step(FramesOfAShuffle);
    StepUntilNextMove(bench);
    vain = bench.MovesLeft() < movesLeft ? 0 : vain + 1;
  }
  const bool won = bench.Level().LevelWon;
  return {levelNo, won ? bench.Level().MovesUserPerformed() : 0, bench.Score()};
}

// The game has one of everything, so each core gets a process of its own.
std::vector<Attempt> PlayOnAllCores(const std::map<int, LevelMetaData>& levels, int attempts) {
  int ends[2];
  if (pipe(ends) != 0) throw std::runtime_error("no pipe");
  const int workers = int(std::thread::hardware_concurrency());
  for (int worker = 0; worker < workers; ++worker) {
    if (fork() != 0) continue;
    for (int seed = worker + 1; seed <= attempts; seed += workers)
      for (const auto& [levelNo, level] : levels) {
        const Attempt attempt = Play(levelNo, level, seed);
        if (write(ends[1], &attempt, sizeof attempt) != sizeof attempt) _exit(1);
      }
    _exit(0);
  }
  close(ends[1]);
  std::vector<Attempt> all;
  for (Attempt attempt; read(ends[0], &attempt, sizeof attempt) == sizeof attempt;) all.push_back(attempt);
  for (int status = 0; wait(&status) > 0;)
    if (status != 0) std::fprintf(stderr, "a player has crashed\n");
  return all;
}

// The value that so many in a hundred stay below; 0 when there are none.
int Percentile(std::vector<int>& values, int percent) {
  if (values.empty()) return 0;
  std::sort(values.begin(), values.end());
  return values[std::min(values.size() - 1, values.size() * size_t(percent) / 100)];
}

void Report(int levelNo, const LevelMetaData& level, const std::vector<Attempt>& attempts) {
  std::vector<int> moves, left, scores;
  for (const Attempt& attempt : attempts) {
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

int main(int count, char** arguments) {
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
  const std::vector<Attempt> all = PlayOnAllCores(levels, attempts);
  for (const auto& [no, level] : levels) Report(no, level, all);
  return 0;
}
