// The map in motion, and how long a dialog takes to appear.
#include <benchmark/benchmark.h>

#include <algorithm>

#include "app/game_run.h"
#include "counts.h"
#include "engine/loop.h"
#include "engine/null_renderer.h"
#include "engine/painter.h"
#include "map/map_manager.h"

namespace game {
namespace {

struct Map {
  explicit Map(engine::Renderer& renderer) : Painter(renderer) {
    Run.Data->Inventory.SetInitialValues();
    for (int no = 1; no <= 8; ++no) Run.Data->Levels.SaveOrUpdateLevel(no, 1000, 3);
    Loop.LoadScene("NewMapScene");
    for (int i = 0; i < 200; ++i) Frame();
  }
  void Frame() {
    Loop.Step(false);
    Painter.DrawFrame();
  }

  engine::MemoryFiles Files;
  engine::Loop Loop;
  GameRun Run;
  engine::Painter Painter;
};

// The map as a player looks at it, and with a dialog in front.
void StandingMap(benchmark::State& state) {
  engine::NullRenderer renderer;
  Map map(renderer);
  if (state.range(0)) MapManager::Instance()->OnLevelStopClick(9);
  for (int i = 0; i < 300; ++i) map.Frame();
  int calls = 0;
  const int64_t allocations = Counts::Allocations;
  for (auto _ : state) {
    map.Loop.Step(false);
    map.Painter.Draw();
    calls = std::max(calls, renderer.Calls);
    renderer.Present();
  }
  state.counters["calls"] = calls;
  state.counters["allocations"] =
      benchmark::Counter(double(Counts::Allocations - allocations), benchmark::Counter::kAvgIterations);
}
BENCHMARK(StandingMap)->ArgName("dialog")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

// Half a second from one end of the strip to the other and back, frame by frame.
void SlidingPages(benchmark::State& state) {
  engine::NullRenderer renderer;
  Map map(renderer);
  int frame = 0;
  for (auto _ : state) {
    if (frame % 30 == 0)
      MapManager::Instance()->CurrentContainerManager->SlideToPosition(frame % 60 ? 2 : -2);
    ++frame;
    map.Frame();
  }
}
BENCHMARK(SlidingPages)->Unit(benchmark::kMicrosecond);

// From the tap on the level button to the first picture with the dialog on it. The first time, its letters
// and pictures are new.
void FirstFrameOfADialog(benchmark::State& state) {
  const auto renderer = engine::Renderer::ForPictures({1080, 1920});
  if (!renderer) return state.SkipWithError("this machine can't draw without a screen");
  for (auto _ : state) {
    state.PauseTiming();
    {
      Map map(*renderer);
      renderer->Read();  // waits for the card
      state.ResumeTiming();
      MapManager::Instance()->OnLevelStopClick(9);
      map.Frame();
      renderer->Read();
      state.PauseTiming();
    }
    state.ResumeTiming();
  }
}
BENCHMARK(FirstFrameOfADialog)->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace
}  // namespace game
