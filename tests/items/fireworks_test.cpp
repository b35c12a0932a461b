// Fireworks: when the rockets take off, and what they fly to.
#include <gtest/gtest.h>

#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "items/item.h"
#include "support/board_fixture.h"

namespace game {
namespace {

// Hits the cell, then advances to the next frame.
void Hit(BoardFixture& bench, int x, int y) {
  bench.Level().CurrentGrid->ExplodeCell(&bench.Cell(x, y));
  bench.Step();
}

// The green cubes leave a possible move, so the board isn't shuffled.
TEST(FireworksTest, TheSecondHitLaunchesThreeRockets) {
  BoardFixture bench({.Board = "r . . g\n"
                               "r . . g\n"
                               "b . . g\n"
                               "b fw c3 g"});
  bench.Tap(0, 0);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.ItemAt(1, 0)->GetLayerCount(), 1);
  bench.Tap(0, 0);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Board(), "- . . g\n- . . g\n- . . g\n- - - g");
  EXPECT_EQ(bench.Score(), 40 + 500);
  EXPECT_EQ(bench.ActiveHolds(), "");
}

TEST(FireworksTest, RocketsGoWhereTheyAreNeededMost) {
  struct Case {
    const char* Name;
    const char* Board;
    const char* ExpectedBoard;
  };
  const Case cases[] = {
      {"obstacles, bubbles and cubes below a duck come first",
       "d1 . ba r g\n"
       "b . r* g y\n"
       ". fw r g y",
       "- . - r g\n"
       "- . - g y\n"
       ". - r g y"},
      {"a cage comes first, then its piece, layer by layer", "fw . [c2] g g", "- . - g g"},
      {"no target is left", "fw . RH BO", "- . RH BO"},
  };
  for (const Case& test : cases) {
    BoardFixture bench({.Board = test.Board});
    int x = 0;
    while (!bench.ItemAt(x, 0) || bench.ItemAt(x, 0)->GetItemType() != ItemType::Fireworks) ++x;
    for (int hit = 0; hit < 2; ++hit) Hit(bench, x, 0);
    bench.StepUntilSettled();
    EXPECT_EQ(bench.Board(), test.ExpectedBoard) << test.Name;
    EXPECT_EQ(bench.ActiveHolds(), "") << test.Name;
  }
}

TEST(FireworksTest, ARocketFollowsItsTarget) {
  for (const bool isGone : {false, true}) {
    BoardFixture bench({.Board = "ba . -\n"
                                 "RH . -\n"
                                 "RV . fw"});
    for (int hit = 0; hit < 2; ++hit) Hit(bench, 2, 0);
    bench.Step(30);
    bench.ItemAt(0, isGone ? 2 : 1)->RemoveSelf();
    bench.StepUntilSettled();
    EXPECT_EQ(bench.Board(), isGone ? "- . -\nRH . -\nRV . -" : "- . -\n- . -\nRV . -");
    EXPECT_EQ(bench.ActiveHolds(), "");
  }
}

// The first rocket flies to the cube in the bubble. A saucer then moves the cube out of the bubble, so this
// rocket misses the cube. The last rocket has to target the cube again.
TEST(FireworksTest, ACubeThatLeavesItsBubbleIsATargetAgain) {
  BoardFixture bench({.Board = "r* . b b\n"
                               "uf . g g\n"
                               "RV fw g g"});
  for (int hit = 0; hit < 2; ++hit) Hit(bench, 1, 0);
  bench.Step(15);
  EXPECT_EQ(bench.ItemAt(0, 2)->IncomingFireworksRocketCount(), 1);
  bench.Tap(2, 2);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.ItemAt(0, 1), nullptr);
}

TEST(FireworksTest, NoRocketReachesTheNextAttempt) {
  const std::string board = "ba ba fw ba g g";
  BoardFixture bench({.Board = board});
  for (int hit = 0; hit < 2; ++hit) Hit(bench, 2, 0);
  bench.Step(30);
  bench.Level().CurrentLevelBuilder->RetryLevel();
  bench.Step(200);
  EXPECT_EQ(bench.Board(), "Balloon Balloon Fireworks2 Balloon g g");
  EXPECT_EQ(bench.ActiveHolds(), "");
}

}  // namespace
}  // namespace game
