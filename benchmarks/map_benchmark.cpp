// Time per frame and texture memory of the map, and the time until a dialog appears.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <filesystem>
#include <map>
#include <string>
#include <thread>

#include "app/game_run.h"
#include "board/level_builder.h"
#include "counts.h"
#include "engine/assets.h"
#include "engine/loop.h"
#include "engine/null_renderer.h"
#include "engine/painter.h"
#include "map/map_manager.h"

namespace game {
namespace {

// Returns the CPU time of this thread, which doesn't depend on what else the machine does.
double ThreadCpuMilliseconds() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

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

// The map at rest, and behind a dialog.
void IdleMap(benchmark::State& state) {
  engine::NullRenderer renderer;
  Map map(renderer);
  if (state.range(0)) MapManager::Instance()->OnLevelStopClick(9);
  for (int i = 0; i < 300; ++i) map.Frame();
  int calls = 0;
  const int64_t allocations = Counts::Allocations;
  for (auto _ : state) {
    map.Loop.Step(false);
    map.Painter.Draw();
    calls = std::max(calls, renderer.DrawCallCount);
    renderer.Present();
  }
  ReportCount(state, "allocations", Counts::Allocations - allocations, 0);
  ReportCount(state, "calls", calls, MaxDrawCalls);
}
BENCHMARK_COUNTS(IdleMap)->ArgName("dialog")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond)->Iterations(3000);

// Slides from the first page of the map to the last and back, half a second each way.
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

// Opens each dialog over the map, which loads new glyphs and pictures. Measures the work of the main thread
// until the first frame with the dialog has been drawn. The fastest run of each dialog counts.
void FirstOpeningOfDialogs(benchmark::State& state) {
  const auto renderer = engine::Renderer::CreateOffscreen({1080, 1920});
  if (!renderer) return state.SkipWithError("cannot draw without a screen on this machine");
  std::map<std::string, double> shortest;
  for (const auto& file : std::filesystem::directory_iterator(engine::AssetsFolder() / "templates/Dialogs"))
    shortest[file.path().stem()] = 1000;
  for (auto _ : state) {
    Map map(*renderer);
    for (auto& [dialog, milliseconds] : shortest) {
      const double begin = ThreadCpuMilliseconds();
      map.Run.Dialogs.ShowDialog(dialog);
      map.Loop.Step(false);
      map.Painter.Draw();
      milliseconds = std::min(milliseconds, ThreadCpuMilliseconds() - begin);
      map.Run.Dialogs.ClearAll(true);
      for (int i = 0; i < 20; ++i) map.Loop.Step(false);
      map.Frame();
    }
  }
  const auto slowest =
      std::ranges::max_element(shortest, {}, [](const auto& dialog) { return dialog.second; });
  state.counters["worst_ms"] = slowest->second;
  state.SetLabel(slowest->first);
}
BENCHMARK(FirstOpeningOfDialogs)->Unit(benchmark::kMillisecond)->Iterations(3);

// Counts the memory that the textures would need on a graphics card.
struct GraphicsCard : engine::NullRenderer {
  using NullRenderer::NullRenderer;
  bool HasPixels() const override { return true; }
};

// Texture memory on a phone that is 720 pixels wide.
void Textures(benchmark::State& state) {
  using namespace std::chrono_literals;
  GraphicsCard card({720, 1280});
  Map map(card);
  const auto megabytesAfterAWhile = [&] {
    // The pause lets other threads load the pictures.
    for (int i = 0; i < 600; ++i) map.Frame(), std::this_thread::sleep_for(1ms);
    return double(card.PageBytes()) / 1e6;
  };
  for (auto _ : state) {
    ReportCount(state, "map_MB", megabytesAfterAWhile(), 30);
    MapManager::Instance()->OnLevelStopClick(9);
    ReportCount(state, "dialog_MB", megabytesAfterAWhile(), 30);
    LevelBuilder::OpenedAttempt = Attempt{.LevelNo = 9};
    map.Loop.LoadScene("GamePlayScene");
    ReportCount(state, "level_MB", megabytesAfterAWhile(), 30);
  }
}
BENCHMARK_COUNTS(Textures)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
}  // namespace game
