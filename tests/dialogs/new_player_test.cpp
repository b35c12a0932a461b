// Runs the whole game for a new player: two levels, the map, and the start of the third level.
#include <gtest/gtest.h>

#include "app/game_run.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "map/map_manager.h"
#include "map/new_map_animation_controller.h"
#include "play/map_tutorial.h"
#include "support/dialog_driver.h"
#include "ui/loading_screen_displayer.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

// Steps until the condition is met, for at most a minute of game time.
template <class F>
bool WaitFor(const DialogDriver& driver, F&& condition) {
  for (int i = 0; i < 60 * 60 && !condition(); ++i) driver.Step();
  return condition();
}

// Meets all goals of the level immediately.
void Win(Level& level) {
  for (const Goal& goal : std::vector<Goal>(level.Goals))
    for (int i = 0; i < goal.Count; ++i) level.DecreaseGoal(goal.Type, true);
}

TEST(NewPlayer, PlaysTwoLevelsAndThenChoosesTheNextOneOnTheMap) {
  const engine::MemoryFiles files;
  engine::Loop loop;
  GameRun run;
  const DialogDriver driver;
  const auto isSettled = [] {
    return !TessarySceneManager::IsInLoading() && !LoadingScreenDisplayer::IsLoadingBeingDiplayed() &&
           !DialogManager::AreThereActiveDialogs();
  };
  const auto isPlaying = [&](int levelNo) {
    const Level* level = LevelBuilder::ActiveLevel();
    return level && level->Attempt.LevelNo == levelNo && isSettled();
  };
  loop.LoadScene("InitialScene");
  for (const int levelNo : {1, 2}) {
    ASSERT_TRUE(WaitFor(driver, [&] { return isPlaying(levelNo); }));
    Win(*LevelBuilder::ActiveLevel());
    ASSERT_TRUE(WaitFor(driver, [&] { return driver.Front() == "WinDialog"; }));
    driver.Step(30);
    driver.Press("Continue");
    EXPECT_EQ(run.Data->Levels.GetHighestLevelUserWon(), levelNo);
  }

  ASSERT_TRUE(WaitFor(driver, [&] { return MapManager::Instance() && isSettled(); }));
  const engine::Node& map = MapManager::Instance()->Host();
  const auto tap = [&](const engine::Node& node) { driver.Tap(engine::Vec2(node.WorldPosition())); };
  const auto explained = [&] {
    const MapTutorial* tutorial = loop.FindFirst<MapTutorial>();
    return tutorial && tutorial->ContinueButton->Active();
  };
  ASSERT_TRUE(WaitFor(driver, explained)) << "the first stars must be explained";
  driver.Step(30);
  tap(*loop.FindFirst<MapTutorial>()->ContinueButton);
  const auto& chain = *MapManager::Instance()->CurrentNewMapAnimationController;
  ASSERT_TRUE(WaitFor(driver, [&] { return !chain.AnimationFlowInProgress; }));
  tap(*map.Find("Pages/Map/Bottom/LevelButton/Button"));
  EXPECT_EQ(driver.Front(), "PrelevelDialog");
  driver.Step(30);
  driver.Press("Play");
  EXPECT_TRUE(WaitFor(driver, [&] { return isPlaying(3); }));
}

}  // namespace
}  // namespace game
