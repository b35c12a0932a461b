// Obstacles that are transformed by the first hit: which hits count before and after the transformation, and
// whether the obstacles fall.
#include <gtest/gtest.h>

#include <vector>

#include "board/cell.h"
#include "board/level.h"
#include "board/tessary_grid.h"
#include "items/easter_egg_item.h"
#include "support/board_fixture.h"

namespace game {
namespace {

struct Step {
  int X, Y;
  const char* ExpectedBoard;
};
struct Case {
  const char* Name;
  const char* Board;
  BoardFixture::Goal Goal;
  std::vector<Step> Steps;
  int Score;
};

// On each board, the green column leaves a possible move, so that the board isn't shuffled.
TEST(TransformingObstaclesTest, TakeTwoHits) {
  const Case cases[] = {
      {"a white egg takes the colour of the first group",
       "r . g\n"
       "r . g\n"
       "b . g\n"
       "b . g\n"
       "r . g\n"
       "r eg g",
       {"easteregggoal", 1},
       {{0, 0, "- . g\n- . g\nr . g\nr . g\nb . g\nb EasterEgg g"},
        {0, 0, "- . g\n- . g\n- . g\n- . g\nr . g\nr EasterEgg g"},
        {0, 0, "- . g\n- . g\n- . g\n- . g\n- . g\n- - g"}},
       3 * 20 + 500},
      {"a vase needs its own colour, its pouch takes any",
       "b . g\n"
       "b . g\n"
       "r . g\n"
       "r . g\n"
       "b . g\n"
       "b Vr g",
       {"vasegoal", 1},
       {{0, 0, "- . g\n- . g\nb . g\nb . g\nr . g\nr Vase2 g"},
        {0, 0, "- . g\n- . g\n- . g\n- . g\nb . g\nb Vase g"},
        {0, 0, "- . g\n- . g\n- . g\n- . g\n- . g\n- - g"}},
       3 * 20 + 500},
      {"a rocket cracks a coconut, then any group breaks it",
       "b . g\n"
       "b . g\n"
       "RH . g\n"
       "r . g\n"
       "r co g",
       {"coconutgoal", 1},
       {{0, 0, "- . g\n- . g\nb . g\nb . g\nRH Coconut2 g"},
        {0, 0, "- . -\n- . g\n- . g\nb . g\nb Coconut g"},
        {0, 0, "- . -\n- . g\n- . g\n- . g\n- - g"}},
       2 * 20 + 250 + 10 + 1000},
      {"a honey jar falls, but the honeycomb sticks to its cell",
       "- ho g\n"
       "r b g\n"
       "r b g\n"
       "p y g\n"
       "g y g",
       {"honeygoal", 1},
       {{1, 0, "- - g\nr - g\nr Honey2 g\np b g\ng b g"},
        {1, 0, "- - g\nr - g\nr Honey g\np - g\ng - g"},
        {0, 2, "- - g\n- - g\n- - g\np - g\ng - g"}},
       3 * 20 + 500},
      {"a gift stays over a gap until it is unwrapped",
       "b . g\n"
       "b . g\n"
       "r gi g\n"
       "r - g",
       {"giftgoal", 1},
       {{0, 0, "- . g\n- . g\nb - g\nb Gift g"}, {0, 0, "- . g\n- . g\n- - g\n- - g"}},
       2 * 20 + 500},
  };
  for (const Case& test : cases) {
    BoardFixture bench({.Board = test.Board, .Goals = {test.Goal, {"duckgoal", 1}}});
    for (const Step& step : test.Steps) {
      bench.Tap(step.X, step.Y);
      bench.StepUntilSettled();
      EXPECT_EQ(bench.Board(), step.ExpectedBoard) << test.Name;
    }
    EXPECT_EQ(bench.Score(), test.Score) << test.Name;
    EXPECT_EQ(bench.Goals().back(), '0') << test.Name << ": " << bench.Goals();
    EXPECT_EQ(bench.ActiveHolds(), "") << test.Name;
  }
}

// A blaster breaks the first egg before it has a colour. Then a rocket hits the other two.
TEST(TransformingObstaclesTest, AnEggHitByARocketTakesAColourOfTheLevel) {
  BoardFixture bench({.Board = "eg g g g\n"
                               "RH eg eg r",
                      .Refill = "b"});
  bench.ItemAt(0, 1)->ExplodeByBlasterItem();
  EXPECT_EQ(bench.ItemAt(0, 1), nullptr);
  const auto colorAt = [&](int x) { return static_cast<EasterEggItem&>(*bench.ItemAt(x, 0)).EffectiveType; };
  EXPECT_EQ(colorAt(1), MatchType::None);
  bench.Tap(0, 0);
  bench.StepUntilSettled();
  EXPECT_EQ(colorAt(1), MatchType::Blue);
  EXPECT_EQ(colorAt(2), MatchType::Blue);
}

TEST(TransformingObstaclesTest, TwoHitsInOneFrameBreakOnlyACoconut) {
  BoardFixture bench({.Board = "co ho gi g g"});
  for (int hit = 0; hit < 2; ++hit)
    for (int x = 0; x < 3; ++x) bench.Level().CurrentGrid->ExplodeCell(&bench.Cell(x, 0));
  EXPECT_EQ(bench.Board(), "- Honey Gift g g");
}

}  // namespace
}  // namespace game
