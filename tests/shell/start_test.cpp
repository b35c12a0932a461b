// From the start of the program to the first scene of the game.
#include <gtest/gtest.h>

#include "board/level.h"
#include "board/level_builder.h"
#include "engine/files.h"
#include "engine/guard.h"
#include "engine/loop.h"
#include "engine/preferences.h"
#include "shell/game_run.h"
#include "shell/initial_scene_controller.h"
#include "shell/loading_screen_displayer.h"
#include "shell/tessary_scene_manager.h"

namespace game {
namespace {

// One run of the whole game, without screen, sound, network and disk.
struct StartedGame {
  engine::MemoryFiles& Files;
  engine::Loop Loop{};
  GameRun Game{};

  void StepUntilThere() {
    Loop.LoadScene("InitialScene");
    for (int i = 0; i < 300; ++i) Loop.Step(false);
  }
};

TEST(Start, ANewPlayerComesToTheFirstLevelInEachRunOfAProcess) {
  const int failures = engine::ReportedFailures();
  for (int i = 0; i < 2; ++i) {
    engine::MemoryFiles files;
    StartedGame run{files};
    run.StepUntilThere();
    EXPECT_EQ(*TessarySceneManager::CurrentScene, Scenes::GamePlay);
    EXPECT_FALSE(LoadingScreenDisplayer::IsLoadingBeingDiplayed());
    ASSERT_TRUE(LevelBuilder::ActiveLevel());
    EXPECT_EQ(LevelBuilder::ActiveLevel()->LevelNo, 1);
    EXPECT_TRUE(run.Game.Data->Settings.IsMusicEnabled());
  }
  EXPECT_EQ(engine::ReportedFailures(), failures);
}

TEST(Start, DataOfAnotherEnvironmentIsNotTouched) {
  engine::MemoryFiles files;
  StartedGame run{files};
  engine::Preferences::Current().SetInt("Environment", 0);
  run.StepUntilThere();
  EXPECT_EQ(*TessarySceneManager::CurrentScene, Scenes::Start);
  EXPECT_EQ(engine::Preferences::Current().GetInt("Environment"), 0);
}

TEST(Start, WideDisplaysAreDrawnSmaller) {
  using engine::PixelSize;
  EXPECT_EQ(InitialSceneController::DrawnSize({800, 1600}), (PixelSize{800, 1600}));
  EXPECT_EQ(InitialSceneController::DrawnSize({1440, 2960}), (PixelSize{1152, 2368}));
  EXPECT_EQ(InitialSceneController::DrawnSize({900, 1800}), (PixelSize{800, 1600}));
}

}  // namespace
}  // namespace game
