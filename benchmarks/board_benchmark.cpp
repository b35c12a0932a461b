// Time that a level takes to compute and, in some of the benchmarks, to draw.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "board/level_builder.h"
#include "counts.h"
#include "engine/null_renderer.h"
#include "engine/painter.h"
#include "engine/random.h"
#include "support/board_fixture.h"

namespace {
using game::BoardFixture;
using Time = std::chrono::steady_clock;

double MillisecondsSince(Time::time_point begin) {
  return std::chrono::duration<double, std::milli>(Time::now() - begin).count();
}

// Returns a full 9 × 9 board of random cubes in five colours.
BoardFixture::Setup FullBoard(std::string_view middle = "1") {
  BoardFixture::Setup setup{.Moves = 1'000'000, .Refill = "y r b g p"};
  for (int y = 0; y < 9; ++y)
    for (int x = 0; x < 9; ++x)
      setup.Board += std::string(y == 4 && (x == 4 || x == 5) ? middle : "1") + (x < 8 ? " " : "\n");
  return setup;
}

// Taps a random cell whenever the board has settled.
void Play(benchmark::State& state) {
  BoardFixture bench(FullBoard());
  engine::Random player(1);
  int64_t frames = 0;
  for (auto _ : state) {
    bench.Tap(player.Range(0, 9), player.Range(0, 9));
    frames += 2 + bench.StepUntilSettled();
  }
  state.counters["frames"] = benchmark::Counter(double(frames), benchmark::Counter::kIsRate);
}
BENCHMARK(Play)->Unit(benchmark::kMicrosecond);

void IdleFrame(benchmark::State& state) {
  BoardFixture bench(FullBoard());
  bench.Step(60);
  for (auto _ : state) bench.Step();
}
BENCHMARK(IdleFrame)->Unit(benchmark::kMicrosecond);

// An idle frame, including drawing.
void IdleBoard(benchmark::State& state) {
  engine::NullRenderer renderer;
  BoardFixture bench(FullBoard());
  engine::Painter painter(renderer);
  const auto frame = [&] {
    renderer.Present();
    bench.Step();
    painter.Draw();
  };
  for (int i = 0; i < 300; ++i) frame();
  const int64_t allocations = Counts::Allocations;
  for (auto _ : state) frame();
  ReportCount(state, "allocations", Counts::Allocations - allocations, 0);
  ReportCount(state, "calls", renderer.DrawCallCount, MaxDrawCalls);
}
BENCHMARK_COUNTS(IdleBoard)->Unit(benchmark::kMicrosecond)->Iterations(3000);

// The most expensive moment of the game: two disco balls merge on a full board.
void WorstFrame(benchmark::State& state) {
  double worst = 0;
  for (auto _ : state) {
    double slowest = 0;
    BoardFixture bench(FullBoard("Dy"));
    bench.Tap(4, 4);
    for (int i = 0; i < 600; ++i) {
      const auto begin = Time::now();
      bench.Step();
      slowest = std::max(slowest, MillisecondsSince(begin));
    }
    worst = worst == 0 ? slowest : std::min(worst, slowest);  // the least disturbed run counts
  }
  state.counters["worst_ms"] = worst;
}
BENCHMARK(WorstFrame)->Unit(benchmark::kMillisecond)->Iterations(20);

// Returns a board with nearly all kinds of pieces.
BoardFixture::Setup AllPieces() {
  return {.Board =
              "+ d1 c3 lb Ay y3 je pi eg\n"
              "My^9 oy wm mc ho jo jc bb so\n"
              "mo pe Py 1* st uf to gi co\n"
              "fw Vr [y] 1~ r/a r/a b g ba\n"
              "+ + + + + + + + RH\n"
              "GD + GP + S4 + Sy + BO\n"
              "1 1 1 1 1 1 1 + +\n"
              "1 1* 1 1~ 1 1 Dy CT +\n"
              "ha bh f1 f2 e1 e2 1 1 1",
          .LinesBeforeBoard = "wall a 25 r",
          .Moves = 1'000'000,
          .Refill = "y r b g"};
}

// Finds the slowest of 3,000 steps of play. A tap takes two steps, which are measured as one. The same steps
// are played several times, and the fastest time of each step counts.
void BusiestStep(benchmark::State& state) {
  std::vector<double> steps(3000, 1000);
  int64_t mostInStep = 0, mostInTap = 0;  // allocations
  for (auto _ : state) {
    BoardFixture bench(AllPieces());
    engine::Random player(1);
    for (size_t i = 0; i < steps.size(); ++i) {
      const bool taps = i % 60 == 0;
      const int64_t before = Counts::Allocations;
      const auto begin = Time::now();
      if (taps)
        bench.Tap(player.Range(0, 9), player.Range(0, 9));
      else
        bench.Step();
      steps[i] = std::min(steps[i], MillisecondsSince(begin));
      int64_t& most = taps ? mostInTap : mostInStep;
      most = std::max(most, Counts::Allocations - before);
    }
  }
  state.counters["worst_ms"] = *std::max_element(steps.begin(), steps.end());
  ReportCount(state, "most_allocations", mostInStep, 150);
  ReportCount(state, "most_allocations_of_tap", mostInTap, 350);
}
BENCHMARK_COUNTS(BusiestStep)->Unit(benchmark::kMillisecond)->Iterations(10);

// A frame of a board with nearly all kinds of pieces, including drawing.
void BusyBoard(benchmark::State& state) {
  engine::NullRenderer renderer;
  BoardFixture bench(AllPieces());
  engine::Painter painter(renderer);
  engine::Random player(1);
  int maxCalls = 0;
  for (int frame = 0; auto _ : state) {
    if (frame++ % 60 == 0) {
      state.PauseTiming();
      bench.Tap(player.Range(0, 9), player.Range(0, 9));
      state.ResumeTiming();
    }
    bench.Step();
    painter.Draw();
    maxCalls = std::max(maxCalls, renderer.DrawCallCount);
    renderer.Present();
  }
  ReportCount(state, "most_calls", maxCalls, MaxDrawCalls);
}
BENCHMARK_COUNTS(BusyBoard)->Unit(benchmark::kMicrosecond)->Iterations(3000);

void SetUp(benchmark::State& state) {
  const auto level = BoardFixture::MakeLevel(FullBoard());
  for (auto _ : state) BoardFixture bench(level, 30);
}
BENCHMARK(SetUp)->Unit(benchmark::kMillisecond);

void Retry(benchmark::State& state) {
  BoardFixture bench(FullBoard());
  for (auto _ : state) {
    game::LevelBuilder::Instance()->RetryLevel();
    bench.Step();
  }
}
BENCHMARK(Retry)->Unit(benchmark::kMillisecond);

}  // namespace
