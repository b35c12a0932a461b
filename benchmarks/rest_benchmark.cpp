// Work of the graphics card while nothing happens on the screen.
#include <benchmark/benchmark.h>

#include "app/game_run.h"
#include "app/screen_resolution_scaler.h"
#include "board/level_builder.h"
#include "counts.h"
#include "engine/loop.h"
#include "engine/null_renderer.h"
#include "engine/painter.h"
#include "map/container_manager.h"
#include "map/map_manager.h"

namespace game {
namespace {

struct CountingRenderer : engine::NullRenderer {
  using NullRenderer::NullRenderer;
  int PresentedFrames = 0;
  void Present() override {
    NullRenderer::Present();
    ++PresentedFrames;
  }
};

struct Game {
  explicit Game(const char* scene, int level = 34) {
    Run.Data->Inventory.SetInitialValues();
    for (int no = 1; no < level; ++no) Run.Data->Levels.SaveOrUpdateLevel(no, 1000, 3);
    LevelBuilder::OpenedAttempt = Attempt{.LevelNo = level};
    Loop.LoadScene(scene);
    Advance(10);
  }
  void Advance(int seconds) {
    for (int i = 0; i < seconds * 60; ++i) Loop.Step();
  }

  engine::MemoryFiles Files;
  engine::Loop Loop;
  GameRun Run;
  CountingRenderer Screen{ScreenResolutionScaler::ResolutionFor({1080, 1920})};
  engine::Painter Painter{Screen};
};

void Show(Game& game, const char* dialog) { game.Run.Dialogs.ShowDialog(dialog); }
void Open(MapPage page) { MapManager::Instance()->CurrentContainerManager->ShowPage(page); }

const struct {
  const char *Name, *Scene;
  double Limit;  // of the share of frames that are drawn
  void (*Prepare)(Game&);
} states[] = {{"level", "GamePlayScene", 0.4, [](Game&) {}},
              {"dialog over a level", "GamePlayScene", 0.1, [](Game& game) { Show(game, "QuitDialog"); }},
              {"map", "NewMapScene", 0.4, [](Game&) {}},
              {"dialog over the map", "NewMapScene", 0.1, [](Game& game) { Show(game, "SettingsDialog"); }},
              {"shop", "NewMapScene", 0.4, [](Game&) { Open(MapPage::Shop); }},
              {"lives", "NewMapScene", 0.4, [](Game&) { Open(MapPage::Lives); }},
              {"ranking", "NewMapScene", 0.1, [](Game&) { Open(MapPage::Leaderboard); }}};

// Measures the share of frames that are drawn in a minute without any touches.
void FramesDrawnAtRest(benchmark::State& state) {
  const auto& [name, scene, limit, prepare] = states[state.range(0)];
  state.SetLabel(name);
  Game game(scene);
  game.Loop.Draw = [&] { game.Painter.DrawFrame(); };
  prepare(game);
  game.Advance(5);
  for (auto _ : state) {
    game.Screen.PresentedFrames = 0;
    game.Advance(60);
    ReportCount(state, "drawn", game.Screen.PresentedFrames / 3600.0, limit);
  }
}
BENCHMARK_COUNTS(FramesDrawnAtRest)
    ->DenseRange(0, std::size(states) - 1)
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);

// Draw calls of the levels with the most complex tutorials, which point at a booster.
void Tutorial(benchmark::State& state) {
  Game game("GamePlayScene", int(state.range(0)));
  for (auto _ : state) {
    game.Screen.Present();
    game.Painter.Draw();
  }
  ReportCount(state, "calls", game.Screen.DrawCallCount, MaxDrawCalls);
}
BENCHMARK_COUNTS(Tutorial)->Arg(13)->Arg(17)->Arg(20)->Unit(benchmark::kMicrosecond)->Iterations(1000);

}  // namespace
}  // namespace game
