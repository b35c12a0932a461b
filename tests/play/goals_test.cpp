// The goals, moves and stars in the top panel during a level.
#include <gtest/gtest.h>

#include "board/level.h"
#include "engine/label.h"
#include "engine/node.h"
#include "engine/sprite.h"
#include "play/score_bar_star.h"
#include "play/score_manager.h"
#include "play/tessary_top_panel.h"
#include "play/top_panel_goal_ui.h"
#include "support/board_fixture.h"

namespace game {
namespace {

const TessaryTopPanel& Panel() { return *engine::Loop::Instance()->FindFirst<TessaryTopPanel>(); }
const TopPanelGoalUI& Goal(size_t index) { return *Panel().GoalUIList[index]; }

struct GoalsTest : testing::Test {
  BoardFixture Bench{{.Board = "r r\nb b",
                      .Moves = 1200,
                      .Goals = {{"redcubegoal", 2}, {"greencubegoal", 5}},
                      .Refill = "y g",
                      .Stars = {100, 110, 400}}};
  int CountLitStars() {
    int count = 0;
    for (const auto& star : Panel().Stars) count += star->WinStar->Host().Active();
    return count;
  }
};

TEST_F(GoalsTest, CountDownWhenTheirPiecesArriveAndAreThenCheckedOff) {
  EXPECT_EQ(Panel().MovesLeftText->Text(), "1,200");
  EXPECT_EQ(Goal(0).CountText->Text(), "2");
  EXPECT_FALSE(Panel().GoalUIList[2]->Host().Active());

  Bench.Tap(0, 1);
  Bench.Step();
  EXPECT_EQ(Panel().MovesLeftText->Text(), "1,199");
  EXPECT_EQ(Goal(0).CountText->Text(), "2") << "the pieces are still flying";
  EXPECT_EQ(Goal(0).GetActiveCollectAnimationsCount(), 2);
  EXPECT_TRUE(Bench.Level().IsGoalCompleted(ItemType::SolidColor2));
  EXPECT_FALSE(Bench.IsSettled());

  Bench.StepUntilSettled();
  EXPECT_EQ(Goal(0).CountText->Text(), "0");
  EXPECT_FALSE(Goal(0).CountText->Enabled());
  EXPECT_TRUE(Goal(0).CheckImage->Active());
  EXPECT_FALSE(Goal(1).CheckImage->Active());
}

TEST_F(GoalsTest, HastyMovesDoNotChangeTheSizeOfTheMovesCounter) {
  const engine::Node& counter = *Panel().MovesLeftText->Host().Parent();
  for (int i = 0; i < 3; ++i) {
    Bench.Level().IncreaseMoveCount();
    Bench.Step(3);
    EXPECT_GT(counter.Scale().x, 1) << "it must still be popping";
  }
  Bench.Step(30);
  EXPECT_EQ(counter.Scale().x, 1);
}

TEST_F(GoalsTest, CanGrowAgain) {
  Bench.Level().DecreaseGoal(ItemType::SolidColor2);
  Bench.Level().DecreaseGoal(ItemType::SolidColor2);
  Bench.Step(2);
  EXPECT_TRUE(Goal(0).CheckImage->Active());
  Bench.Level().IncreaseGoal(ItemType::SolidColor2);
  EXPECT_FALSE(Goal(0).CheckImage->Active());
  EXPECT_TRUE(Goal(0).CountText->Enabled());
  EXPECT_EQ(Goal(0).CountText->Text(), "1");
}

TEST(GoalsOfSoap, ShowAQuestionMarkUntilBubblesAppear) {
  BoardFixture bench({.Board = "y y y y\nSoap g b Soap", .Goals = {{"soapgoal", 2}}, .Refill = "y r"});
  EXPECT_EQ(Goal(0).CountText->Text(), "?");
  bench.Tap(0, 1);
  bench.StepUntilSettled();
  const auto* bubbles = bench.Level().GetGoalFromItemType(ItemType::Bubble);
  EXPECT_GT(bubbles->Count, 0);
  EXPECT_EQ(Goal(0).CountText->Text(), std::to_string(bubbles->Count));
}

TEST_F(GoalsTest, StarsLightUpAsTheScoreReachesThem) {
  ScoreManager::RaiseScore(110);
  Bench.Step(5);
  EXPECT_EQ(CountLitStars(), 0) << "the bar hasn't reached the stars yet";
  Bench.Step(30);
  EXPECT_EQ(CountLitStars(), 2);
}

TEST_F(GoalsTest, AnAttemptThatWasGivenUpEarnsNoPoints) {
  ScoreManager::RaiseScore(110);
  Bench.Level().Lose(true);
  ScoreManager::RaiseScore(1000);
  EXPECT_EQ(ScoreManager::Score(), 110);
}

TEST_F(GoalsTest, ANewAttemptEmptiesTheScoreBarEvenWhileItIsFilling) {
  const auto fill = [&] { return Panel().StarFillLayer->Scale().x; };
  const float empty = fill();
  ScoreManager::RaiseScore(110);
  Bench.Step(35);
  EXPECT_EQ(CountLitStars(), 2);
  ScoreManager::RaiseSudden(1000);
  Bench.Step(10);
  EXPECT_GT(fill(), empty);
  Bench.Level().CurrentTopPanel->SceneReloadedSetups(Bench.Level());
  Bench.Step(30);
  EXPECT_EQ(CountLitStars(), 0);
  EXPECT_EQ(fill(), empty);
}

}  // namespace
}  // namespace game
