// Soap: which cells get bubbles, and how the goals and the score change.
#include <gtest/gtest.h>

#include "board/cell.h"
#include "items/bubble_controller.h"
#include "support/board_fixture.h"

namespace game {
namespace {

TEST(SoapTest, BlowsABubbleOntoEachFreeCellAroundIt) {
  const struct {
    const char* Name;
    const char* Board;
    int X, Y;  // the tap
    const char* Goals;
    int Score;
  } cases[] = {
      {"in a corner",
       "r g y\n"
       "b c1 r\n"
       "so b b",
       1, 0, "Duck 1, Bubble 4, Soap 0", 520 + 500},
      {"hit by a rocket, with a bubble already next to it",
       "y g y b\n"
       "r y* b y\n"
       "RH so y g\n"
       "b r g g",
       0, 1, "Duck 1, Bubble 8, Soap 0", 250 + 20 + 500},
      {"under a fish, so that its own cell can't be filled again",
       "y [f1] g\n"
       "r so b\n"
       "r y b",
       0, 0, "Duck 1, Bubble 7, Soap 0", 20 + 500},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.Name);
    BoardFixture bench({.Board = c.Board,
                        .Goals = {{"soapgoal", 1}, {"bubblegoal", 0}, {"duckgoal", 1}},
                        .Refill = "y r b g"});
    bench.Tap(c.X, c.Y);
    bench.StepUntilSettled();
    bench.Step(60);  // until all bubbles have arrived
    EXPECT_EQ(bench.Goals(), c.Goals) << bench.Board();
    EXPECT_EQ(bench.Score(), c.Score);
    EXPECT_EQ(bench.ActiveHolds(), "");
  }
}

}  // namespace
}  // namespace game
