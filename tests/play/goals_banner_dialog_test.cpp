// The banner at the beginning of a level.
#include "play/goals_banner_dialog.h"

#include <gtest/gtest.h>

#include "app/game_run.h"
#include "board/goal.h"
#include "engine/template.h"
#include "levels/item_types.h"
#include "support/dialog_driver.h"
#include "support/dialog_scene.h"

namespace game {
namespace {

// Durations in seconds.
constexpr float WholeBanner = 2.7f, SlideOut = 0.5f, Tolerance = 0.05f;

class GoalsBannerTest : public testing::Test {
 protected:
  GoalsBannerTest() { support::OpenDialogScene(); }
  void Show(int goalCount) {
    auto* banner = run.Dialogs.ShowDialog<GoalsBannerDialog>("GoalsBannerDialog");
    banner->PrepareGoals(std::vector<Goal>(size_t(goalCount), Goal(ItemType::Duck, 7)));
    banner->AfterExit([this] { levelContinues = true; });
  }
  // Steps until the level continues, and returns how many seconds that took.
  float Wait() {
    const uint64_t start = loop.FrameNumber();
    EXPECT_TRUE(driver.StepUntil([this] { return levelContinues; }));
    return float(loop.FrameNumber() - start) / 60;
  }

  engine::MemoryFiles files;
  engine::Loop loop;
  GameRun run;
  DialogDriver driver;
  bool levelContinues = false;
};

TEST_F(GoalsBannerTest, GoalsAreCentred) {
  Show(5);  // one more than fit
  for (int i = 1; i <= 4; ++i) {
    const engine::Node& goal = driver.Part("Banner/Goals/Goal" + std::to_string(i));
    EXPECT_TRUE(goal.Active());
    constexpr float middle = 2.5f, distance = 0.9f;
    EXPECT_FLOAT_EQ(goal.Position().x, (float(i) - middle) * distance);
  }
  Show(1);
  EXPECT_FLOAT_EQ(driver.Part("Banner/Goals/Goal1").Position().x, 0);
  EXPECT_FALSE(driver.Part("Banner/Goals/Goal2").ActiveSelf());
}

TEST_F(GoalsBannerTest, OnlyPlayersWhoHaveWonALevelCanSkipTheBanner) {
  Show(2);
  EXPECT_NEAR(Wait(), WholeBanner, Tolerance);
  for (const bool hasWon : {false, true}) {
    if (hasWon) run.Data->Levels.SaveOrUpdateLevel(1, 1000, 3);
    levelContinues = false;
    Show(2);
    driver.Step(58);
    driver.Tap({0, 4});  // a second after the start, because a tap takes two steps
    engine::Input::Instance().ReportBack();
    EXPECT_NEAR(Wait(), hasWon ? SlideOut : WholeBanner - 1, Tolerance);
  }
}

TEST_F(GoalsBannerTest, MakesRoomForAnotherDialogAndReturns) {
  Show(2);
  const engine::Ref<GoalsBannerDialog> banner = *GoalsBannerDialog::Instance();
  driver.Step(80);
  EXPECT_GT(banner->Goals[1]->Scale().x, 1) << "the second goal must be swelling";
  run.Dialogs.ShowDialog("RetryNetDialog");
  driver.Step(5 * 60);
  EXPECT_FALSE(banner->Host().Active());
  EXPECT_EQ(banner->Goals[1]->Scale().x, 1);
  EXPECT_FALSE(levelContinues);
  run.Dialogs.CloseCurrentDialog();
  EXPECT_NEAR(Wait(), WholeBanner, Tolerance) << "it must start again";
}

}  // namespace
}  // namespace game
