// Everything between the last goal and the win dialog.
#include <gtest/gtest.h>

#include "board/level.h"
#include "board/level_builder.h"
#include "data/inventory_item_type.h"
#include "engine/animator.h"
#include "engine/node.h"
#include "play/booster_manager.h"
#include "play/score_manager.h"
#include "play/win_animation.h"
#include "play/win_chars_animation.h"
#include "support/board_fixture.h"
#include "support/dialog_driver.h"

namespace game {
namespace {

struct WinTest : testing::Test {
  // A board that is won with one tap.
  BoardFixture Bench{
      {.Board = "r r b b\ny g y g", .Moves = 3, .Goals = {{"redcubegoal", 2}}, .Refill = "y r g b"}};
  WinCharsAnimation& Celebration = *LevelBuilder::Instance()->WinCharsAnimation;

  bool CelebrationStarts() {
    return Bench.StepUntil([this] { return Celebration.Particles->Active(); });
  }
  // Wins the level, and steps until its remaining moves start to turn into rockets.
  void Win() {
    Bench.Tap(0, 1);
    ASSERT_TRUE(Bench.StepUntil([this] { return bool(Bench.Level().CurrentWinAnimation); }));
  }
};

TEST_F(WinTest, TurnsRemainingMovesIntoRocketsAndPoints) {
  Win();
  const int score = Bench.Score();
  EXPECT_TRUE(Bench.StepUntil([&] { return Bench.Score() == score + 2 * WinAnimation::RocketScore; }));
  EXPECT_EQ(Bench.MovesLeft(), 0);
  EXPECT_TRUE(CelebrationStarts());
}

TEST_F(WinTest, CanBeSkippedWithATapAfterASecond) {
  Bench.Tap(0, 1);
  const auto isSkipped = [&] {
    DialogDriver().Tap({0, 0});
    return Bench.Level().Phase() == LevelPhase::WinDialogShown;
  };
  ASSERT_TRUE(Bench.StepUntil([this] { return Bench.Level().Phase() == LevelPhase::Skippable; }));
  EXPECT_FALSE(isSkipped()) << "this could be a tap for another move";
  Bench.Step(60);
  EXPECT_TRUE(isSkipped());
}

TEST_F(WinTest, PaysOnlyUnscoredMovesIfTheCelebrationIsSkipped) {
  Win();
  const int scoreOfGoals = Bench.Score();
  ASSERT_TRUE(Bench.StepUntil([&] { return Bench.Score() > scoreOfGoals; }))
      << "the first of two rockets must score";
  const int score = Bench.Score(), pointsOfFirstMove = score - scoreOfGoals;
  LevelBuilder::Instance()->TapToSkip();
  const int finalScore = Bench.Score(), pointsOfSecondMove = finalScore - score;
  EXPECT_GE(pointsOfSecondMove, pointsOfFirstMove) << "impatient players must not lose points";
  EXPECT_LT(pointsOfSecondMove, 1.5 * pointsOfFirstMove) << "only one move is left";
  Bench.Step(120);
  EXPECT_EQ(Bench.Score(), finalScore) << "a rocket in flight must not score again";
  EXPECT_FALSE(Celebration.Particles->Active());
}

// If a hammer meets the last goal, the pieces above the gap fall first. Otherwise, they would hang in the air
// until all rockets have landed.
TEST(WinMovesTest, FlyOnceThePiecesAboveAGapHaveFallen) {
  BoardFixture bench({.Board = "y r b\n"
                               "b c1 y\n"
                               "y b r",
                      .Moves = 9,
                      .Goals = {{"crategoal", 1}}});
  bench.Data().Inventory.SetItemAmount(InventoryItemType::Hammer, 1, false, false);
  BoosterManager::Instance()->ItemClicked(InventoryItemType::Hammer);
  bench.Tap(1, 1);
  ASSERT_TRUE(bench.StepUntil([&] { return bench.MovesLeft() < 9; }));
  EXPECT_FALSE(bench.ItemAt(1, 2)) << bench.Board();
}

// If there is no room for rockets, the remaining moves earn their points before the celebration. The
// celebration therefore already shows the final number of stars.
TEST(WinMovesTest, AreScoredBeforeTheCelebration) {
  BoardFixture bench({.Board = "r r\nc1 c1", .Moves = 9, .Goals = {{"redcubegoal", 2}}});
  bench.Tap(0, 1);
  const engine::Node& celebration = *LevelBuilder::Instance()->WinCharsAnimation->Particles;
  ASSERT_TRUE(bench.StepUntil([&] { return celebration.Active(); }));
  const int score = bench.Score();
  constexpr int cubes = 2 * 10, crates = 2 * 500, remainingMoves = 8 * 2000;
  EXPECT_EQ(score, cubes + crates + remainingMoves);
  LevelBuilder::Instance()->TapToSkip();
  EXPECT_EQ(bench.Score(), score);
}

// After the win, the blaster on the left (My>2) clears its row, and the pieces above fall. The remaining
// moves then turn cubes into rockets, but not the giant duck.
TEST(WinMovesTest, BecomeRocketsOnlyInPlaceOfCubes) {
  BoardFixture bench({.Board = ". . + + . . .\n"
                               ". . GD + . . .\n"
                               ". . b r . . .\n"
                               "My>2 + c3 c3 y y ba\n"
                               ". . - - . . .\n"
                               ". . - - . . .\n"
                               ". . - - . . .",
                      .Goals = {{"balloongoal", 1}}});
  bench.Tap(4, 3);
  ASSERT_TRUE(bench.StepUntil([&] { return bench.Score() >= 2 * WinAnimation::RocketScore; }));
  const std::string board = bench.Board();
  EXPECT_EQ(board.substr(0, board.rfind('\n')),
            ". . - - . . .\n"
            ". . - - . . .\n"
            ". . - - . . .\n"
            "- - - - - - -\n"
            ". . GiantDuck GiantDuck . . .\n"
            ". . GiantDuck GiantDuck . . .");
}

}  // namespace
}  // namespace game
