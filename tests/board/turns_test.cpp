// The effects of a tap on a board.
#include <gtest/gtest.h>

#include <algorithm>

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/level.h"
#include "board/shuffle_manager.h"
#include "board/tessary_grid.h"
#include "engine/node.h"
#include "items/item.h"
#include "support/board_fixture.h"
#include "support/finger.h"

namespace game {
namespace {

TEST(TurnsTest, RemoveAGroupAndLetThePiecesAboveFall) {
  BoardFixture bench({.Board = "y b g\n"
                               "r r b\n"
                               "b r y\n",
                      .Moves = 20});
  bench.Tap(1, 1);
  EXPECT_EQ(bench.MovesLeft(), 19);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Board(),
            "- - g\n"
            "y - b\n"
            "b b y");
  EXPECT_EQ(bench.Score(), 3 * 10);
  EXPECT_EQ(bench.ActiveHolds(), "");
  bench.Tap(2, 0);  // tapping a single cube costs no move
  EXPECT_EQ(bench.MovesLeft(), 19);
}

TEST(TurnsTest, StartWithAShuffleIfNoMoveIsPossible) {
  BoardFixture bench({.Board = "y r y\n"
                               "b g b\n"
                               "r y r\n",
                      .Moves = 20});
  bench.Step(60);  // until the shuffle has begun
  bench.StepUntilSettled();
  std::vector<MatchGroup> groups;
  bench.Level().CurrentGrid->PopulateAllMatchesIntoList(groups);
  EXPECT_TRUE(std::any_of(groups.begin(), groups.end(), [](const MatchGroup& group) {
    return group.CanMatchExplode;
  })) << bench.Board();
  EXPECT_EQ(bench.MovesLeft(), 20);
}

TEST(TurnsTest, AllowAShuffleWhileCubesFall) {
  BoardFixture bench(
      {.Board = "b g y\n- - -\n- - -\n- - -\n- - -\n- - -\n- - -\n- - -\nr r b", .Refill = "y r b g"});
  bench.Tap(0, 0);
  bench.Step(9);  // the upper cubes are still on their way down
  ASSERT_TRUE(FallManager::AreThereFallingItems());
  ASSERT_TRUE(ShuffleManager::TryShuffle(*bench.Level().CurrentGrid));
  bench.StepUntilSettled();
  for (const Cell* cell : bench.Level().CurrentGrid->WalkOnExistings())
    if (cell->HasItem())
      EXPECT_LT(engine::Length(cell->CurrentItem()->Host().WorldPosition() - cell->GetFrozenPosition()),
                0.01f)
          << cell->ToString();
}

// Only the cell where the finger is lifted counts, no matter where the touch began.
TEST(TurnsTest, TapTheCellWhereTheFingerIsLifted) {
  BoardFixture bench({.Board = "y y b b . r r g g", .Moves = 20});
  support::Finger finger;
  const auto at = [&](int x) { return engine::Vec2(bench.Cell(x, 0).GetFrozenPosition()); };
  finger.Down(at(0));
  finger.Move(at(2));
  finger.Up(at(5));
  EXPECT_EQ(bench.Board(), "y y b b . - - g g");

  finger.Down(at(0));
  finger.Up(at(4));    // a hole
  finger.Tap({0, 5});  // above the board
  EXPECT_EQ(bench.MovesLeft(), 19);
  finger.Tap(at(0));
  EXPECT_EQ(bench.Board(), "- - b b . - - g g");
}

// Cubes can't be tapped while they fall, and covered pieces can't be tapped at all.
TEST(TurnsTest, AreNotSpentOnWrongTaps) {
  BoardFixture bench({.Board = "r RH b b\nr - b b\n- - c1 ba\n- - y~ y", .Moves = 20});
  FallManager::StartRunning();
  bench.Step(5);  // the red cubes and the rocket are still falling
  for (const auto& [x, y] : {std::pair(0, 0), {2, 0}, {2, 1}, {3, 1}, {3, 0}}) bench.Tap(x, y);
  EXPECT_EQ(bench.MovesLeft(), 20);
  bench.Tap(1, 0);
  EXPECT_EQ(bench.MovesLeft(), 19) << "a special item can be tapped while it is falling";
  bench.StepUntilSettled();
  EXPECT_EQ(bench.ActiveHolds(), "");
}

// A new cube belongs to its cell as soon as it starts to fall, but can't be tapped until it has landed.
TEST(TurnsTest, AreNotSpentOnACubeThatHasNotArrived) {
  BoardFixture bench({.Board = "r y\ng r\nb b", .Moves = 20, .Refill = "b"});
  bench.Tap(0, 0);
  ASSERT_TRUE(bench.StepUntil([&] { return BoardFixture::CodeOf(bench.Cell(0, 2)) == "b"; }));
  bench.Tap(0, 2);
  EXPECT_EQ(bench.MovesLeft(), 19);
  bench.StepUntilSettled();
  bench.Tap(0, 2);
  EXPECT_EQ(bench.MovesLeft(), 18);
}

}  // namespace
}  // namespace game
