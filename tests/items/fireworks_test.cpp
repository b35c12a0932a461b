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

// Hits the fireworks twice, in different frames, so that their rockets take off.
void Launch(BoardFixture& bench, int x, int y) {
  for (int hit = 0; hit < 2; ++hit) {
    bench.Level().CurrentGrid->ExplodeCell(&bench.Cell(x, y));
    bench.Step();
  }
}

// Steps until this number of rockets are flying to pieces on the board.
void WaitForRockets(BoardFixture& bench, int count) {
  EXPECT_TRUE(bench.StepUntil([&] {
    int flying = 0;
    for (const Cell* cell : bench.Level().CurrentGrid->WalkOnExistings())
      if (cell->HasItem()) flying += cell->CurrentItem()->IncomingFireworksRocketCount();
    return flying == count;
  }));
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
    int X;  // column of the fireworks
    const char* ExpectedBoard;
  };
  const Case cases[] = {
      {"obstacles, bubbles and cubes below a duck come first",
       "d1 . ba r g\n"
       "b . r* g y\n"
       ". fw r g y",
       1,
       "- . - r g\n"
       "- . - g y\n"
       ". - r g y"},
      {"a cage comes first, then its piece, layer by layer", "fw . [c2] g g", 0, "- . - g g"},
      {"no target is left", "fw . RH BO", 0, "- . RH BO"},
  };
  for (const Case& test : cases) {
    BoardFixture bench({.Board = test.Board});
    Launch(bench, test.X, 0);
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
    Launch(bench, 2, 0);
    WaitForRockets(bench, 1);
    bench.ItemAt(0, isGone ? 2 : 1)->RemoveSelf();
    bench.StepUntilSettled();
    EXPECT_EQ(bench.Board(), isGone ? "- . -\nRH . -\nRV . -" : "- . -\n- . -\nRV . -");
    EXPECT_EQ(bench.ActiveHolds(), "");
  }
}

// Ducks can't be exploded, and only leave the board at the bottom.
TEST(FireworksTest, ARocketSparesADuckThatFallsIntoItsCell) {
  BoardFixture bench({.Board = "d1 . -\n"
                               "ba . -\n"
                               "RV . fw"});
  Launch(bench, 2, 0);
  WaitForRockets(bench, 1);
  bench.ItemAt(0, 1)->RemoveSelf();
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Board(), "- . -\nDuck . -\nRV . -");
}

// The first rocket flies to the cube in the bubble. A saucer then moves the cube out of the bubble, so this
// rocket misses the cube. The last rocket has to target the cube again.
TEST(FireworksTest, ACubeThatLeavesItsBubbleIsATargetAgain) {
  BoardFixture bench({.Board = "r* . b b\n"
                               "uf . g g\n"
                               "RV fw g g"});
  Launch(bench, 1, 0);
  WaitForRockets(bench, 1);
  bench.Tap(2, 2);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.CodeOf(bench.Cell(0, 1)), "Ufo") << "the saucer must fall back when the cube is gone";
}

// All bird houses together need one hit for each bird.
TEST(FireworksTest, BirdHousesShareTheCountOfIncomingRockets) {
  BoardFixture bench({.Board = "bh bh g g", .Goals = {{"birdgoal", 3}}});
  bench.ItemAt(0, 0)->SelectedByFireworks();
  EXPECT_EQ(bench.ItemAt(1, 0)->IncomingFireworksRocketCount(), 1);
}

TEST(FireworksTest, NoRocketReachesTheNextAttempt) {
  const std::string board = "ba ba fw ba g g";
  BoardFixture bench({.Board = board});
  Launch(bench, 2, 0);
  WaitForRockets(bench, 3);
  bench.Level().CurrentLevelBuilder->RetryLevel();
  bench.Step(200);  // longer than their flight would take
  EXPECT_EQ(bench.Board(), "Balloon Balloon Fireworks2 Balloon g g");
  EXPECT_EQ(bench.ActiveHolds(), "");
}

}  // namespace
}  // namespace game
