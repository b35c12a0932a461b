// From the start of the program to a board that can be played, and from one scene to the next. The first
// column is the time that passes, the second one the work in it.
#include <SDL.h>
#include <benchmark/benchmark.h>

#include "app/focus_listener.h"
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
      if (!IsBoardSeen()) return;
      DiskWaits = Counts::DiskWaits;
      Application.End();
    });
  }
  engine::Application::Options Options(engine::PixelSize size) const {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
    SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy");
    return {.Title = "Brisklet",
            .Size = size,
            .FirstPictures = {"loading/splash_screen", "loading/logo"},
            .DataFolder = Folder.Path()};
  }

  int64_t DiskWaits = 0;  // of all, when the board was there
  support::TemporaryFolder Folder;
  engine::Application Application;
  GameRun Run;
};

// Mostly the system's own: it opens the window.
void StartToFirstPicture(benchmark::State& state) {
  for (auto _ : state) {
    const int64_t waits = Counts::DiskWaits;
    StartedGame game({540, 960});
    engine::Loop::Instance()->Step();
    state.counters["disk_waits"] = double(Counts::DiskWaits - waits);
  }
}
BENCHMARK(StartToFirstPicture)->Unit(benchmark::kMillisecond)->Iterations(3)->UseRealTime();

// Without what the system needs to begin with the program, some 20 ms.
void StartToBoard(benchmark::State& state) {
  for (auto _ : state) {
    const int64_t waits = Counts::DiskWaits;
    StartedGame game({540, 960});
    game.Application.Run();
    state.counters["disk_waits"] = double(game.DiskWaits - waits);
  }
}
BENCHMARK(StartToBoard)->Unit(benchmark::kMillisecond)->Iterations(1)->UseRealTime();

// From a level that has ended to the map, and on to the next one. All steps as fast as they can be made:
// fading takes no time, but its pictures count. Whoever waits for the disk makes the player wait, too.
void ChangeOfScenes(benchmark::State& state) {
  StartedGame game({540, 960});
  game.Application.Run();
  for (int no = 1; no <= 8; ++no) game.Run.Data->Levels.SaveOrUpdateLevel(no, 1000, 3);
  const auto countWaits = [](Scenes scene) {
    const int64_t before = Counts::DiskWaits;
    TessarySceneManager::Load(scene);
    do engine::Loop::Instance()->Step();
    while (TessarySceneManager::CurrentScene != scene || TessarySceneManager::IsInLoading());
    return Counts::DiskWaits - before;
  };
  countWaits(Scenes::Map);  // the first visit stores what it has shown
  countWaits(Scenes::GamePlay);
  int64_t map = 0, level = 0;
  for (auto _ : state) {
    FocusListener::ResetGamePlayCrash();  // part of the end of a level
    map += countWaits(Scenes::Map);
    level += countWaits(Scenes::GamePlay);
  }
  state.counters["map_disk_waits"] = benchmark::Counter(double(map), benchmark::Counter::kAvgIterations);
  state.counters["level_disk_waits"] = benchmark::Counter(double(level), benchmark::Counter::kAvgIterations);
}
BENCHMARK(ChangeOfScenes)->Unit(benchmark::kMillisecond);

}  // namespace
