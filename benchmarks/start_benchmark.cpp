// From the start of the program to a board that can be played, and from one scene to the next. The first
// column is the time that passes, the second one the work in it.
#include <SDL.h>
#include <benchmark/benchmark.h>

#include "app/game_run.h"
#include "board/level_builder.h"
#include "counts.h"
#include "engine/application.h"
#include "engine/camera.h"
#include "support/temporary_folder.h"
#include "ui/loading_screen_displayer.h"
#include "ui/tessary_scene_manager.h"

namespace {
using namespace game;

bool IsBoardSeen() {
  const LoadingScreenDisplayer* loading = LoadingScreenDisplayer::Instance();
  return LevelBuilder::BackgroundAssetsLoaded && loading && !loading->RenderGroup->Host().Active();
}

// The whole game of a new player, drawn and heard by nobody.
struct StartedGame {
  explicit StartedGame(engine::PixelSize size) : Application(Options(size)) {
    engine::Loop::Instance()->LoadScene("InitialScene");
    engine::Loop::Instance()->BeforeFrame.Subscribe([this] {
      if (IsBoardSeen()) Application.End();
    });
  }
  engine::Application::Options Options(engine::PixelSize size) const {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
    SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy");
    return {.Title = "Brisklet", .Size = size, .DataFolder = Folder.Path()};
  }

  support::TemporaryFolder Folder;
  engine::Application Application;
  GameRun Run;
};

// Without what the system needs to begin with the program, some 20 ms.
void StartToBoard(benchmark::State& state) {
  for (auto _ : state) StartedGame({540, 960}).Application.Run();
}
BENCHMARK(StartToBoard)->Unit(benchmark::kMillisecond)->Iterations(1)->UseRealTime();

// All steps as fast as they can be made: fading takes no time, but its pictures count.
void ChangeOfScenes(benchmark::State& state) {
  StartedGame game({540, 960});
  game.Application.Run();
  engine::Loop& loop = *engine::Loop::Instance();
  const int64_t waits = Counts::DiskWaits;
  for (auto _ : state) {
    TessarySceneManager::Load(Scenes::GamePlay);
    do loop.Step();
    while (!IsBoardSeen() || TessarySceneManager::IsInLoading());
  }
  state.counters["disk_waits"] =
      benchmark::Counter(double(Counts::DiskWaits - waits), benchmark::Counter::kAvgIterations);
}
BENCHMARK(ChangeOfScenes)->Unit(benchmark::kMillisecond);

}  // namespace
