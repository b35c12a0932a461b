// Everything between the last goal and the win dialog.
#include <gtest/gtest.h>

#include "board/level.h"
#include "board/level_builder.h"
#include "engine/animator.h"
#include "engine/node.h"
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
    for (int i = 0; i < 60 * 20 && !Celebration.Particles->Active(); ++i) Bench.Step();
    return Celebration.Particles->Active();
  }
};

TEST_F(WinTest, TurnsRemainingMovesIntoRocketsAndPoints) {
  Bench.Tap(0, 1);
  while (!Bench.Level().CurrentWinAnimation) Bench.Step();
  const int score = Bench.Score();
  Bench.Step(110);
  EXPECT_EQ(Bench.MovesLeft(), 0);
  EXPECT_EQ(Bench.Score(), score + 2 * WinAnimation::RocketScore);
  EXPECT_TRUE(CelebrationStarts());
}

TEST_F(WinTest, CanBeSkippedWithATapAfterASecond) {
  Bench.Tap(0, 1);
  const auto isSkipped = [&] {
    DialogDriver().Tap({0, 0});
    return Bench.Level().Phase == LevelPhase::WinDialogShown;
  };
  while (Bench.Level().Phase != LevelPhase::Skippable) Bench.Step();
  EXPECT_FALSE(isSkipped()) << "this could be a tap for another move";
  Bench.Step(60);
  EXPECT_TRUE(isSkipped());
}

TEST_F(WinTest, PaysOnlyUnscoredMovesIfTheCelebrationIsSkipped) {
  Bench.Tap(0, 1);
  while (!Bench.Level().CurrentWinAnimation) Bench.Step();
  while (Bench.Score() < WinAnimation::RocketScore) Bench.Step();
  const int score = Bench.Score();
  LevelBuilder::Instance()->TapToSkip();
  EXPECT_EQ(Bench.Score(), score + Level::SkipRocketScore);
  Bench.Step(120);
  EXPECT_EQ(Bench.Score(), score + Level::SkipRocketScore) << "a rocket in flight must not score again";
  EXPECT_FALSE(Celebration.Particles->Active());
}

// If there is no room for rockets, the remaining moves earn their points before the celebration. The
// celebration therefore already shows the final number of stars.
TEST(WinMovesTest, AreScoredBeforeTheCelebration) {
  BoardFixture bench({.Board = "r r\nc1 c1", .Moves = 9, .Goals = {{"redcubegoal", 2}}});
  bench.Tap(0, 1);
  for (int i = 0; i < 60 * 20 && !LevelBuilder::Instance()->WinCharsAnimation->Particles->Active(); ++i)
    bench.Step();
  const int score = bench.Score();
  EXPECT_EQ(score, 20 + 2 * 500 + 8 * WinAnimation::RocketScore);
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
  while (bench.Score() < 2 * WinAnimation::RocketScore) bench.Step();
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
