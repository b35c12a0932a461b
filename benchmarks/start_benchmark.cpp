// Time from the start of the program to a playable board, and from one scene to the next. The first column is
// the elapsed time, the second one the CPU time.
#include <SDL.h>
#include <benchmark/benchmark.h>

#include <optional>

#include "app/game_run.h"
#include "board/level_builder.h"
#include "counts.h"
#include "data/game_play_crash.h"
#include "engine/application.h"
#include "engine/camera.h"
#include "support/temporary_folder.h"
#include "ui/loading_screen_displayer.h"
#include "ui/tessary_scene_manager.h"

namespace {
using namespace game;

bool IsBoardVisible() {
  const LoadingScreenDisplayer* loading = LoadingScreenDisplayer::Instance();
  return LevelBuilder::BackgroundAssetsLoaded && loading && !loading->RenderGroup->Host().Active();
}

// The complete game for a new player, without a screen or sound.
struct StartedGame {
  explicit StartedGame(engine::PixelSize size) : Application(Options(size)) {
    engine::Loop::Instance()->LoadScene("InitialScene");
    engine::Loop::Instance()->BeforeFrame.Subscribe([this] {
      if (!IsBoardVisible()) return;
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
            .PreloadedPictures = {"loading/splash_screen", "loading/logo"},
            .DataFolder = Folder.Path()};
  }

  int64_t DiskWaits = 0;  // total when the board appeared
  support::TemporaryFolder Folder;
  engine::Application Application;
  GameRun Run;
};

void EndWithoutMeasuring(benchmark::State& state, std::optional<StartedGame>& game) {
  state.PauseTiming();
  game.reset();
  state.ResumeTiming();
}

// Measures the time from the start to the first picture. Most of it is the time that the system needs to open
// the window.
void StartToFirstPicture(benchmark::State& state) {
  for (auto _ : state) {
    const int64_t waits = Counts::DiskWaits;
    std::optional<StartedGame> game(engine::PixelSize{540, 960});
    engine::Loop::Instance()->Step();
    ReportCount(state, "disk_waits", Counts::DiskWaits - waits, 0);
    EndWithoutMeasuring(state, game);
  }
}
BENCHMARK_COUNTS(StartToFirstPicture)->Unit(benchmark::kMillisecond)->Iterations(3)->UseRealTime();

// Measures the start up to a playable board, without the 20 ms or so that the system needs to launch the
// program.
void StartToBoard(benchmark::State& state) {
  for (auto _ : state) {
    const int64_t waits = Counts::DiskWaits;
    std::optional<StartedGame> game(engine::PixelSize{540, 960});
    game->Application.Run();
    ReportCount(state, "disk_waits", game->DiskWaits - waits, 12);
    EndWithoutMeasuring(state, game);
  }
}
BENCHMARK_COUNTS(StartToBoard)->Unit(benchmark::kMillisecond)->Iterations(1)->UseRealTime();

// Goes from a finished level to the map, then to the next level. Runs all steps as fast as possible: fades
// take no time, but their frames count. Also counts waits for the disk, because they keep the player waiting.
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
  countWaits(Scenes::Map);  // the first visit also has to store new values
  countWaits(Scenes::GamePlay);
  int64_t map = 0, level = 0;
  for (auto _ : state) {
    ResetGamePlayCrash();  // normally done at the end of a level
    map += countWaits(Scenes::Map);
    level += countWaits(Scenes::GamePlay);
  }
  ReportCount(state, "map_disk_waits", double(map) / state.iterations(), 0);
  ReportCount(state, "level_disk_waits", double(level) / state.iterations(), 1);
}
BENCHMARK_COUNTS(ChangeOfScenes)->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace
