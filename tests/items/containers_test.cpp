// Cages, barrels and magic hats: what they release, and when.
#include <gtest/gtest.h>

#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "items/item.h"
#include "support/board_fixture.h"

namespace game {
namespace {

TEST(ContainersTest, ACageReleasesItsPieceUndamaged) {
  BoardFixture bench({.Board = "r [ba] - g\n"
                               "r r [RH] g",
                      .Goals = {{"framegoal", 2}, {"balloongoal", 1}}});
  EXPECT_EQ(bench.Board(), "r Cage - g\nr r Cage g");
  bench.Tap(0, 0);
  ASSERT_EQ(bench.Board(), "- Balloon - g\n- - RH g")
      << "two cubes that touch the cage must count as one hit";
  EXPECT_EQ(bench.Goals(), "Balloon 1, Cage 0");
  EXPECT_FLOAT_EQ(bench.ItemAt(1, 1)->Host().WorldPosition().x, bench.Cell(1, 1).GetFrozenPosition().x);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Board(), "- - - g\n- Balloon RH g");
  EXPECT_FLOAT_EQ(bench.ItemAt(1, 0)->Host().WorldScale().x, 1);
  EXPECT_EQ(bench.ActiveHolds(), "");
}

TEST(ContainersTest, OneHitBreaksTheCageAndABlasterAlsoBreaksItsPiece) {
  BoardFixture bench({.Board = "BO g\n"
                               "[RH] g\n"
                               "[c3] g\n"
                               "[-] g"});
  bench.Tap(0, 3);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Board(), "- -\nRH -\nCage g\nCage g") << "the released rocket must not explode";

  bench.ItemAt(0, 1)->ExplodeByBlasterItem();
  EXPECT_EQ(bench.ItemAt(0, 1), nullptr);
}

// The first fireworks rocket targets the cage, the next ones the piece inside. An empty cage is worth only
// one rocket.
TEST(ContainersTest, FireworksTargetTheCageAndThenItsPiece) {
  BoardFixture bench({.Board = "[c2] [-] g g"});
  Item& cage = *bench.ItemAt(0, 0);
  EXPECT_EQ(cage.SelectedByFireworks(), FireworksPriority::P0);
  EXPECT_EQ(cage.GetFireworksTarget(), &cage);
  EXPECT_EQ(cage.SelectedByFireworks(), FireworksPriority::P0);
  EXPECT_EQ(cage.GetFireworksTarget(), cage.GetSubItem());
  EXPECT_EQ(cage.SelectedByFireworks(), FireworksPriority::NA);

  Item& empty = *bench.ItemAt(1, 0);
  EXPECT_EQ(empty.GetFireworksPriority(), FireworksPriority::P0);
  EXPECT_EQ(empty.SelectedByFireworks(), FireworksPriority::NA);
  EXPECT_EQ(empty.GetFireworksTarget(), &empty);
}

// A new attempt takes the cubes out of their cages and reuses them. They must have their full size again.
TEST(ContainersTest, CagedCubesCanBeReusedInANewAttempt) {
  BoardFixture bench({.Board = "[y] [r]\n"
                               "[y] [r]"});
  for (int attempt = 0; attempt < 3; ++attempt) {
    bench.Level().CurrentLevelBuilder->RetryLevel();
    bench.StepUntilSettled();
    EXPECT_EQ(bench.Board(), "Cage Cage\nCage Cage");
  }
  bench.Level().CurrentGrid->ExplodeCell(&bench.Cell(0, 0));
  bench.Step(15);  // until the cube no longer wobbles
  EXPECT_EQ(bench.Board(), "Cage Cage\ny Cage");
  EXPECT_FLOAT_EQ(bench.ItemAt(0, 0)->Host().WorldScale().x, 1);
}

// Each 2 on the board is a barrel from group 2, which specifies its content. The barrel between them doesn't
// belong to a group, so it is empty.
TEST(ContainersTest, ABarrelReleasesWhatItsGroupSpecifies) {
  BoardFixture bench({.Board = "2 br 2 g g", .LinesBeforeBoard = "group 2 br, start, barrel 0 0 5"});
  bench.ItemAt(2, 0)->ExplodeByBlasterItem();
  for (const char* left : {"Barrel2 Barrel2 Dg g g", "Barrel Barrel Dg g g", "Dg - Dg g g"}) {
    for (int x = 0; x < 2; ++x) bench.Level().CurrentGrid->ExplodeCell(&bench.Cell(x, 0));
    EXPECT_EQ(bench.Board(), left);
    bench.Step();
  }
  bench.Step(30);  // until the disco ball no longer wobbles
  EXPECT_FLOAT_EQ(bench.ItemAt(0, 0)->Host().WorldScale().x, 1);
}

// When hit, the hat throws a carrot. The only move is used up before the carrot has reached the goal. Two of
// the tapped cubes touch the hat, but count as a single hit.
TEST(ContainersTest, TheLastCarrotWinsTheLevel) {
  BoardFixture bench({.Board = "r r g\n"
                               "r ha g",
                      .Moves = 1,
                      .Goals = {{"carrotgoal", 1}}});
  bench.Tap(0, 0);
  EXPECT_EQ(bench.ItemAt(1, 0)->GetLayerCount(), 0);
  bench.StepUntilSettled();
  EXPECT_TRUE(bench.Level().LevelWon());
}

TEST(ContainersTest, HatsThrowUntilTheirGoalIsMet) {
  BoardFixture bench({.Board = "ha g\n"
                               "ha g",
                      .Goals = {{"carrotgoal", 2}, {"duckgoal", 1}}});
  const auto hitBoth = [&] {
    for (int y = 0; y < 2; ++y) bench.Level().CurrentGrid->ExplodeCell(&bench.Cell(0, y));
    bench.Step();
  };
  hitBoth();
  hitBoth();
  constexpr int needed = 2, thrown = 4;
  EXPECT_EQ(bench.ItemAt(0, 0)->GetLayerCount(), needed - thrown)
      << "carrots in flight must not complete the goal";
  EXPECT_EQ(bench.ItemAt(0, 0)->GetFireworksPriority(), FireworksPriority::NA);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Goals(), "Duck 1, Carrot 0");
  EXPECT_EQ(bench.Score(), 4 * 500);
  hitBoth();
  EXPECT_EQ(bench.Score(), 4 * 500);
  EXPECT_EQ(bench.Board(), "MagicHat g\nMagicHat g");
  EXPECT_EQ(bench.ActiveHolds(), "");
  EXPECT_GT(bench.ItemAt(0, 0)->GetSorting().Order, bench.ItemAt(0, 1)->GetSorting().Order)
      << "the upper hat must not hide the rabbit of the lower one";
}

}  // namespace
}  // namespace game
