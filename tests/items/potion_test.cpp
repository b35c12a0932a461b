// Potions: which colour breaks them, and when they change.
#include <gtest/gtest.h>

#include "board/cell.h"
#include "board/level.h"
#include "items/item.h"
#include "support/board_fixture.h"

namespace game {
namespace {

// Returns None if there is no potion any more.
MatchType ColorAt(const BoardFixture& bench, int x, int y) {
  const Item* potion = bench.ItemAt(x, y);
  for (int color = 0; potion && color < MatchTypeCount; ++color)
    if (potion->CanExplodeDueToExplodeInNeigbour(MatchType(color))) return MatchType(color);
  return MatchType::None;
}

// The green column leaves a possible move, so that the board isn't shuffled.
TEST(PotionTest, IsBrokenOnlyByItsCurrentColour) {
  BoardFixture bench({.Board = "r . b g\n"
                               "r . b g\n"
                               "y . r g\n"
                               "y Py r g",
                      .LinesBeforeBoard = "potions y r"});
  bench.Tap(2, 0);
  bench.StepUntilSettled();
  EXPECT_EQ(ColorAt(bench, 1, 0), MatchType::Red) << "the red group came one move too early";
  bench.Tap(0, 0);
  bench.StepUntilSettled();
  EXPECT_EQ(ColorAt(bench, 1, 0), MatchType::Yellow)
      << "the yellow group came too late, and the cycle restarts";
  bench.Tap(2, 0);
  bench.StepUntilSettled();
  EXPECT_EQ(ColorAt(bench, 1, 0), MatchType::Red) << "no potion is blue";
  bench.Tap(0, 0);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Board(), "- . - g\n- . - g\n- . - g\n- - - g");
}

TEST(PotionTest, EarnsPointsAndCountsForItsGoalWhenItBreaks) {
  BoardFixture bench({.Board = "y . g\n"
                               "y Py g",
                      .LinesBeforeBoard = "potions y",
                      .Goals = {{"potiongoal", 1}, {"duckgoal", 1}}});
  bench.Tap(0, 0);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Score(), 2 * 10 + 500);
  EXPECT_EQ(bench.Goals(), "Duck 1, Potion 0");
}

TEST(PotionTest, StartsWithAColourOfTheLevel) {
  BoardFixture bench({.Board = "Py Pb~ [Pb] PotionOrange\n"
                               "r r g g",
                      .LinesBeforeBoard = "potions r b"});
  EXPECT_EQ(ColorAt(bench, 1, 1), MatchType::Blue);
  const MatchType first = ColorAt(bench, 0, 1), other = ColorAt(bench, 3, 1);
  for (const MatchType color : {first, other})
    EXPECT_TRUE(color == MatchType::Red || color == MatchType::Blue);

  bench.Tap(2, 0);
  EXPECT_NE(ColorAt(bench, 0, 1), first);
  EXPECT_EQ(ColorAt(bench, 1, 1), MatchType::Blue) << "a covered potion must keep its colour";
}

}  // namespace
}  // namespace game
