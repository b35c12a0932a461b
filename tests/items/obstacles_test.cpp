// Obstacles, balloons and bubbles: what removes a layer, what is left, and which points and goals are
// counted.
#include <gtest/gtest.h>

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/level.h"
#include "board/tessary_grid.h"
#include "items/item.h"
#include "support/board_fixture.h"

namespace game {
namespace {

struct Case {
  const char* Name;
  const char* Board;
  BoardFixture::Goal Goal;
  const char* ExpectedBoard;
  int Score;
  const char* Goals;
};

// Taps the lower left corner, which holds a red group or a rocket. A pair of cubes is left on each board, so
// that the board isn't shuffled.
TEST(ObstaclesTest, LoseOneLayerPerHitThatAffectsThem) {
  const Case cases[] = {
      {"a crate next to two cubes of one group loses one layer",
       "b b y\n"
       "r c2 y\n"
       "r r b",
       {"crategoal", 1},
       "- b y\n"
       "- Crate y\n"
       "b - b",
       30,
       "Crate 1"},
      {"a coloured crate has layers, too",
       "b b y\n"
       "r ColorCrateRed1 y\n"
       "r r b",
       {"coloredcrategoal", 1},
       "- b y\n"
       "- ColoredCrate y\n"
       "b - b",
       30,
       "ColoredCrate 1"},
      {"the last layer scores, and the pieces above can fall",
       "b b y\n"
       "r c1 y\n"
       "r r b",
       {"crategoal", 2},
       "- - y\n"
       "- - y\n"
       "b b b",
       530,
       "Crate 1"},
      {"coloured pieces need their own colour, metal resists",
       "ColorCrateYellow0 ColorCrateRed0 ColoredBallon1 b\n"
       "r r r ColoredBallon2\n"
       "r MetalCrate ba b",
       {"coloredcrategoal", 2},
       "ColoredCrate - - -\n"
       "- - - b\n"
       "- MetalCrate ColoredBalloon b",
       40 + 3 * 500,
       "ColoredCrate 1"},
      {"a rocket removes a layer of each and breaks metal",
       "y y b b g b\n"
       "RH LightBulb WaterMelon HanoiItem MetalCrate ba",
       {"metalcrategoal", 2},
       "- y b b - -\n"
       "y LightBulb WaterMelon2 Hanoi3 g b",
       250 + 1000 + 500,
       "MetalCrate 1"},
  };
  for (const Case& test : cases) {
    BoardFixture bench({.Board = test.Board, .Goals = {test.Goal}});
    bench.Tap(0, 0);
    bench.StepUntilSettled();
    EXPECT_EQ(bench.Board(), test.ExpectedBoard) << test.Name;
    EXPECT_EQ(bench.Score(), test.Score) << test.Name;
    EXPECT_EQ(bench.Goals(), test.Goals) << test.Name;
    EXPECT_EQ(bench.ActiveHolds(), "") << test.Name;
  }
}

// The group has five cubes, two of them in bubbles.
TEST(ObstaclesTest, AGroupInBubblesCreatesARocket) {
  BoardFixture bench({.Board = "b b y\n"
                               "r r y\n"
                               "r* r* r",
                      .Moves = 20,
                      .Goals = {{"redcubegoal", 9}, {"bubblegoal", 3}}});
  bench.Tap(1, 0);
  EXPECT_EQ(bench.MovesLeft(), 19);
  EXPECT_EQ(bench.Score(), 50 + 1000);
  EXPECT_EQ(bench.Goals(), "Bubble 1, SolidColor2 4");
  EXPECT_TRUE(FallManager::AreFallsBlocked()) << "falls must wait until the cubes have arrived";
  bench.StepUntilSettled();
  const std::string board = bench.Board();
  EXPECT_TRUE(board == "- - -\n- b y\nb RH y" || board == "- - -\n- b y\nb RV y") << board;
  EXPECT_EQ(bench.ActiveHolds(), "");
}

}  // namespace
}  // namespace game
