// Pieces that change when they are hit or after a move: oysters, moles, diamonds, penguins and bird houses.
#include <gtest/gtest.h>

#include "board/cell.h"
#include "board/level.h"
#include "board/tessary_grid.h"
#include "items/item.h"
#include "levels/tiled_editor_id.h"
#include "support/board_fixture.h"

namespace game {
namespace {

constexpr int GoalPoints = 500;  // for each collected piece

bool Hit(BoardFixture& bench, int x, int y) {
  return bench.Level().CurrentGrid->ExplodeCell(&bench.Cell(x, y));
}

// The green cubes leave a possible move, so the board isn't shuffled.
TEST(CollectablesTest, OystersAndMolesHideAgainAfterAMoveWithoutAHit) {
  for (const std::string piece : {"oy", "mo"}) {
    BoardFixture bench({.Board = "b . . y g\n"
                                 "b . . y g\n"
                                 "r . . b g\n"
                                 "r . . b g\n"
                                 "b . . r g\n"
                                 "b " +
                                 piece + " . r g",
                        .Goals = {{"oystergoal", 2}, {"molegoal", 2}}});
    const auto layersAfterTap = [&](int x) {
      bench.Tap(x, 0);
      bench.StepUntilSettled();
      return bench.ItemAt(1, 0) ? bench.ItemAt(1, 0)->GetLayerCount() : 0;
    };
    EXPECT_EQ(layersAfterTap(0), 1) << piece;
    EXPECT_EQ(layersAfterTap(3), 2) << piece;
    EXPECT_EQ(layersAfterTap(0), 1) << piece;
    EXPECT_EQ(layersAfterTap(0), 0) << piece;
    EXPECT_EQ(bench.Score(), 4 * 20 + GoalPoints) << piece;
    EXPECT_EQ(bench.Goals(), piece == "oy" ? "Oyster 1, Mole 2" : "Oyster 2, Mole 1");
    EXPECT_EQ(bench.ActiveHolds(), "");
  }
}

TEST(CollectablesTest, AGroupCountsAsOneHitHoweverManyCubesTouch) {
  BoardFixture bench({.Board = "r r r r r\n"
                               "r r r r r\n"
                               "r oy r mo r\n"
                               "r pi r pe r\n"
                               "g g . g g"});
  bench.Tap(0, 1);
  EXPECT_EQ(bench.Board(),
            "- - - - -\n"
            "- - - - -\n"
            "- Oyster - Mole -\n"
            "Dr Pinata - Penguin3 -\n"
            "g g . g g");
  EXPECT_TRUE(Hit(bench, 1, 2)) << "an oyster takes a second hit in the same frame";
  bench.ItemAt(3, 1)->ExplodeByBlasterItem();
  EXPECT_TRUE(Hit(bench, 1, 1));
  EXPECT_EQ(bench.ItemAt(1, 2), nullptr);
  EXPECT_EQ(bench.ItemAt(3, 1), nullptr);
}

TEST(CollectablesTest, DiamondsCanBeTakenWhileTheyAreOpen) {
  BoardFixture bench({.Board = "b . . . g\n"
                               "b . . . g\n"
                               "r jo . . g\n"
                               "r jc . jc g",
                      .Goals = {{"diamondgoal", 3}}});
  bench.Cell(3, 0).AddCellItem(TiledEditorId::IvyItem, bench.Level());
  const auto isOpen = [&](int x) { return bench.ItemAt(x, 0)->GetLayerCount() == 1; };
  EXPECT_EQ(bench.ItemAt(1, 0)->GetFireworksPriority(), FireworksPriority::NA);
  bench.Tap(0, 0);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Goals(), "Diamond 2");
  EXPECT_TRUE(isOpen(1)) << "the doors must open after the move";
  EXPECT_FALSE(isOpen(3)) << "the doors of a covered diamond must not move";
  bench.Tap(0, 0);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Goals(), "Diamond 1");

  bench.Cell(3, 0).ExplodeCellItemWithBlaster();
  EXPECT_FALSE(Hit(bench, 3, 0));
  bench.Step();
  bench.ItemAt(3, 0)->ToBeExplodedBy = ExplodeReason::Hammer;
  EXPECT_TRUE(Hit(bench, 3, 0));
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Goals(), "Diamond 0");
}

TEST(CollectablesTest, FourHitsFreeAPenguin) {
  BoardFixture bench({.Board = "pe g g", .Goals = {{"penguingoal", 2}}});
  for (int hit = 1; hit <= 4; ++hit, bench.Step()) EXPECT_EQ(Hit(bench, 0, 0), hit == 4);
  EXPECT_EQ(bench.Goals(), "Penguin 2");
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Goals(), "Penguin 1");
  EXPECT_EQ(bench.Score(), GoalPoints);
  EXPECT_EQ(bench.ActiveHolds(), "");
}

// Bird houses share one count of birds, and support the pieces above them until all birds have left.
TEST(CollectablesTest, BirdHousesDisappearWithTheLastBird) {
  BoardFixture bench({.Board = "y y g\n"
                               "bh bh g\n"
                               "- - g",
                      .Goals = {{"birdgoal", 3}, {"duckgoal", 1}}});
  EXPECT_FALSE(Hit(bench, 0, 1));
  EXPECT_FALSE(Hit(bench, 1, 1));
  EXPECT_EQ(bench.ItemAt(0, 1)->GetLayerCount(), 1);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Goals(), "Duck 1, Bird 1");
  EXPECT_EQ(bench.Board(), "y y g\nBirdHouse BirdHouse g\n- - g");
  Hit(bench, 0, 1);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Goals(), "Duck 1, Bird 0");
  EXPECT_EQ(bench.Board(), "- - g\n- - g\ny y g");
  EXPECT_EQ(bench.Score(), 3 * GoalPoints);
  EXPECT_EQ(bench.ActiveHolds(), "");
}

TEST(CollectablesTest, ABirdHouseWithoutAGoalDoesNothing) {
  BoardFixture bench({.Board = "bh g g"});
  EXPECT_EQ(bench.ItemAt(0, 0)->GetFireworksPriority(), FireworksPriority::NA);
  Hit(bench, 0, 0);
  EXPECT_TRUE(bench.IsSettled());
  EXPECT_EQ(bench.Score(), 0);
}

}  // namespace
}  // namespace game
