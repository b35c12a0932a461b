#include "level_attempts.h"

#include <sched.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <set>
#include <stdexcept>
#include <string>
#include <utility>

#include "board/cell.h"
#include "board/level.h"
#include "board/tap_listener.h"
#include "engine/format.h"
#include "level_player.h"
#include "support/board_fixture.h"

namespace game {
namespace {

constexpr int ShuffleFrames = 120;

// Returns false if moves are left but the board ignores taps, because full blasters are about to launch.
bool AcceptsTaps(const BoardFixture& bench) {
  return bench.MovesLeft() <= 0 || !TapListener::Instance()->BlockRequests.IsHeld();
}

// Steps until the board is ready for the next move. Stops at a win, because only the celebration follows.
void StepUntilNextMove(BoardFixture& bench) {
  constexpr int tooLong = 60 * 60;
  for (int i = 0, settledFrames = 0; settledFrames < 2 && !bench.Level().LevelWon(); ++i) {
    if (i == tooLong) throw std::runtime_error("the board never comes to rest: " + bench.ActiveHolds());
    bench.Step();
    settledFrames = bench.IsSettled() && AcceptsTaps(bench) ? settledFrames + 1 : 0;
  }
}

AttemptResult Play(int levelNo, LevelMetaData level, int moves, int seed) {
  level.MoveCount = moves;
  BoardFixture bench(level, levelNo, uint64_t(seed));
  LevelPlayer player{unsigned(seed)};
  StepUntilNextMove(bench);
  for (int movesWithoutEffect = 0;
       !bench.Level().LevelWon() && bench.MovesLeft() > 0 && movesWithoutEffect < 5;) {
    const int movesLeft = bench.MovesLeft();
    if (const Cell* cell = player.ChooseCell(bench.Level()))
      bench.Tap(cell->X, cell->Y);
    else
      bench.Step(ShuffleFrames);
    StepUntilNextMove(bench);
    movesWithoutEffect = bench.MovesLeft() < movesLeft ? 0 : movesWithoutEffect + 1;
  }
  const bool won = bench.Level().LevelWon();
  return {levelNo, seed, won ? bench.Level().MovesUserPerformed() : 0, bench.Score()};
}

// Returns the number of cores that this process may use. `taskset` can limit it.
int CountCores() {
  cpu_set_t cores;
  return sched_getaffinity(0, sizeof cores, &cores) == 0 ? CPU_COUNT(&cores) : 1;
}

// Calls `play` for the attempts of one worker, which plays every `workers`th attempt at each level.
template <class Play>
void ForEachAttemptOf(int worker, int workers, int attempts, const std::map<int, LevelMetaData>& levels,
                      Play play) {
  for (int seed = worker + 1; seed <= attempts; seed += workers)
    for (const auto& [levelNo, level] : levels)
      if (!play(levelNo, level, seed)) return;
}

}  // namespace

// Runs one process per core, because the game has global state.
std::vector<AttemptResult> PlayOnAllCores(const std::map<int, LevelMetaData>& levels, int attempts,
                                          int (*getMaxMoves)(const LevelMetaData& level)) {
  int ends[2];
  if (pipe(ends) != 0) throw std::runtime_error("cannot create a pipe");
  const int workers = CountCores();
  for (int worker = 0; worker < workers; ++worker) {
    if (fork() != 0) continue;
    ForEachAttemptOf(worker, workers, attempts, levels,
                     [&](int levelNo, const LevelMetaData& level, int seed) {
                       const AttemptResult attempt = Play(levelNo, level, getMaxMoves(level), seed);
                       return write(ends[1], &attempt, sizeof attempt) == sizeof attempt;
                     });
    _exit(0);
  }
  close(ends[1]);
  std::vector<AttemptResult> all;
  std::set<std::pair<int, int>> played;
  for (AttemptResult attempt; read(ends[0], &attempt, sizeof attempt) == sizeof attempt;) {
    all.push_back(attempt);
    played.emplace(attempt.LevelNo, attempt.Seed);
  }
  close(ends[0]);
  while (wait(nullptr) > 0) {
  }
  std::string crashes;
  for (int worker = 0; worker < workers; ++worker)
    ForEachAttemptOf(worker, workers, attempts, levels, [&](int levelNo, const LevelMetaData&, int seed) {
      if (played.contains({levelNo, seed})) return true;
      crashes += engine::Format(" {0} (seed {1})", levelNo, seed);
      return false;
    });
  if (!crashes.empty()) throw std::runtime_error("simulated players crashed in level" + crashes);
  return all;
}

int Percentile(std::vector<int>& values, int percent) {
  if (values.empty()) return 0;
  std::sort(values.begin(), values.end());
  return values[std::min(values.size() - 1, values.size() * size_t(percent) / 100)];
}

}  // namespace game
