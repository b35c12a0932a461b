// Ducks, and pieces that cover two by two cells.
#include <gtest/gtest.h>

#include "board/cell.h"
#include "board/level.h"
#include "board/tessary_grid.h"
#include "items/item.h"
#include "levels/tiled_editor_id.h"
#include "support/board_fixture.h"

namespace game {
namespace {

struct Case {
  const char* Name;
  const char* Board;
  int X, Y;
  const char* ExpectedBoard;
  int Score;
  const char* Goals;
};

// Each case is a single tap. A pair of cubes is left on each board, so that the board isn't shuffled.
TEST(BigPiecesTest, FallAndReactToHitsByTheirOwnRules) {
  const Case cases[] = {
      {"a rocket doesn't destroy a duck",
       "b r b\n"
       "RH d1 g\n"
       "y y r",
       0, 1,
       "- r -\n"
       "b Duck b\n"
       "y y r",
       250 + 10, "GiantDuck 3, Duck 5, CanToss 9"},
      {"a giant duck comes down and leaves",
       "y + + b\n"
       "y GD + b\n"
       "r r r r",
       0, 0,
       "- - - -\n"
       "y - - b\n"
       "y - - b",
       40 + 10000, "GiantDuck 2, Duck 5, CanToss 9"},
      {"a giant duck isn't torn apart by columns of unequal depth",
       "+ + b\n"
       "GD + b\n"
       "r . y\n"
       "r r y",
       0, 0,
       "GiantDuck GiantDuck b\n"
       "GiantDuck GiantDuck b\n"
       "- . y\n"
       "- - y",
       30, "GiantDuck 3, Duck 5, CanToss 9"},
      {"each cube next to the cans knocks one off",
       "+ + b\n"
       "CanToss + b\n"
       "r r y",
       0, 0,
       "CanToss4 CanToss4 b\n"
       "CanToss4 CanToss4 b\n"
       "- - y",
       20 + 2 * 250, "GiantDuck 3, Duck 5, CanToss 7"},
      {"a bomb that reaches only one cell knocks off two cans",
       "+ + b g r\n"
       "CanToss + b g r\n"
       "r y BO r g",
       2, 0,
       "CanToss4 CanToss4 - - r\n"
       "CanToss4 CanToss4 - - r\n"
       "r - b g g",
       500 + 40 + 250, "GiantDuck 3, Duck 5, CanToss 7"},
      {"a big piece needs room: no edge, no hole",
       "r y CanToss\n"
       "r GD .\n"
       "b y y",
       0, 1,
       "- - -\n"
       "- y .\n"
       "b y y",
       20, "GiantDuck 3, Duck 5, CanToss 9"},
  };
  for (const Case& test : cases) {
    BoardFixture bench(
        {.Board = test.Board, .Goals = {{"duckgoal", 5}, {"giantduckgoal", 3}, {"cangoal", 9}}});
    bench.Tap(test.X, test.Y);
    bench.StepUntilSettled();
    EXPECT_EQ(bench.Board(), test.ExpectedBoard) << test.Name;
    EXPECT_EQ(bench.Score(), test.Score) << test.Name;
    EXPECT_EQ(bench.Goals(), test.Goals) << test.Name;
    bench.Step(30);
    EXPECT_EQ(bench.ActiveHolds(), "") << test.Name;
  }
}

// The rocket first hits the half that is covered with ivy. If this counted as a hit on the piñata, the hit on
// the other half would be ignored as a repetition.
TEST(BigPiecesTest, AreHitInTheirUncoveredHalf) {
  BoardFixture bench({.Board = "y y + +\nRH b GP~ +"});
  bench.Tap(0, 0);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Board(), "- - GiantPinata2 GiantPinata2\ny y GiantPinata2 GiantPinata2");
}

TEST(BigPiecesTest, NeverFallInFromAbove) {
  BoardFixture bench({.Board = "b y\n"
                               "r r",
                      .Refill = "GD g"});
  bench.Tap(0, 0);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Board(), "g g\nb y");
}

TEST(BigPiecesTest, DucksLeaveOneByOne) {
  BoardFixture bench({.Board = "d1 d2 d3 y\n"
                               "r r r y",
                      .Goals = {{"duckgoal", 5}}});
  bench.Tap(0, 0);
  std::vector<int> frames;  // in which a duck has left
  for (int frame = 0, ducks = 3; frame < 90; ++frame, bench.Step()) {
    const int remaining = bench.Level().ItemCounts[size_t(Index(ItemType::Duck))];
    if (std::exchange(ducks, remaining) != remaining) frames.push_back(frame);
  }
  ASSERT_EQ(frames.size(), 3u);
  constexpr int interval = 6;  // a tenth of a second
  EXPECT_EQ(frames[1] - frames[0], interval);
  EXPECT_EQ(frames[2] - frames[1], interval);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Goals(), "Duck 2");
  EXPECT_EQ(bench.Score(), 30 + 3 * 2500);
  EXPECT_EQ(bench.ActiveHolds(), "");
}

// A duck at the bottom of the board can't leave while something covers its cell. In this test, ivy covers the
// cell when the duck is already about to leave.
TEST(BigPiecesTest, ACoveredDuckWaits) {
  BoardFixture bench({.Board = "y y\nd1 b", .Goals = {{"duckgoal", 2}}});
  bench.Step(10);
  bench.Cell(0, 0).AddCellItem(TiledEditorId::IvyItem, bench.Level());
  bench.Step(60);
  EXPECT_EQ(bench.Board(), "y y\nDuck~ b");
  bench.Cell(0, 0).ExplodeCellItemWithBlaster();
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Goals(), "Duck 1");
}

TEST(BigPiecesTest, NineHitsKnockOffAllCans) {
  BoardFixture bench({.Board = "+ + b\n"
                               "CanToss + b",
                      .Goals = {{"cangoal", 10}}});
  TessaryGrid& grid = *bench.Level().CurrentGrid;
  for (int hit = 0; hit < 9; ++hit) {
    EXPECT_EQ(bench.Goals(), "CanToss " + std::to_string(10 - hit));
    EXPECT_EQ(grid.ExplodeCell(&bench.Cell(hit % 2, hit / 2 % 2)), hit == 8);
  }
  EXPECT_TRUE(bench.Level().WinBlockers.IsHeld()) << "a win must wait until the cans have fallen";
  EXPECT_TRUE(bench.StepUntil([&] { return bench.ActiveHolds().empty(); }));
  EXPECT_EQ(bench.Board(), "- - b\n- - b");
  EXPECT_EQ(bench.Goals(), "CanToss 1");
}

// The hammer and the blaster each hit a placeholder (FakeItem) of the can toss, not its main cell. The score
// doesn't include the last can. The blaster would add the points for it, but this test has no blaster and
// only calls ExplodeByBlasterItem.
TEST(BigPiecesTest, BoostersAndBlastersEarnPointsForCans) {
  BoardFixture bench({.Board = "+ + b\n"
                               "CanToss + b",
                      .Goals = {{"cangoal", 10}}});
  bench.ItemAt(1, 1)->ToBeExplodedBy = ExplodeReason::Hammer;
  bench.Level().CurrentGrid->ExplodeCell(&bench.Cell(1, 1));
  EXPECT_EQ(bench.Score(), 250);
  bench.ItemAt(1, 0)->ExplodeByBlasterItem();
  EXPECT_EQ(bench.Score(), 250 + 7 * 250);
  EXPECT_EQ(bench.Goals(), "CanToss 1");
  EXPECT_EQ(bench.ItemAt(0, 0), nullptr);
}

}  // namespace
}  // namespace game
