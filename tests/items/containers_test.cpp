// Cages, barrels and magic hats: what they give to the board, and when.
#include <gtest/gtest.h>

#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/level_meta_data.h"
#include "board/tessary_grid.h"
#include "items/item.h"
#include "support/board_bench.h"

namespace game {
namespace {

// The bench's level with a cage around every piece in these cells of its list: row by row from the top.
LevelMetaData Caged(const BoardBench::Setup& setup, std::initializer_list<size_t> cells) {
  LevelMetaData level = BoardBench::MakeLevel(setup);
  for (const size_t cell : cells)
    level.CellList[cell].TiledObject->Properties.push_back({.key = "frame", .value = "1"});
  return level;
}

TEST(ContainersTest, ACageSetsItsPieceFreeUnhurt) {
  BoardBench bench(Caged({.Board = "r ba - g\n"
                                   "r r RH g",
                          .Goals = {{"framegoal", 2}, {"balloongoal", 1}}},
                         {1, 6}),
                   30);
  EXPECT_EQ(bench.Board(), "r Cage - g\nr r Cage g");
  bench.Tap(0, 0);
  EXPECT_EQ(bench.Board(), "- Balloon - g\n- - RH g") << "also where two cubes of the group touch the cage";
  EXPECT_EQ(bench.Goals(), "Balloon 1, Cage 0");
  EXPECT_FLOAT_EQ(bench.ItemAt(1, 1)->Host().WorldPosition().x, bench.Cell(1, 1).GetFrozenPosition().x);
  bench.StepUntilCalm();
  EXPECT_EQ(bench.Board(), "- - - g\n- Balloon RH g");
  EXPECT_FLOAT_EQ(bench.ItemAt(1, 0)->Host().WorldScale().x, 1);
  EXPECT_EQ(bench.Holds(), "");
}

TEST(ContainersTest, OneHitBreaksTheCageAndABlasterAlsoItsPiece) {
  BoardBench bench(Caged({.Board = "BO g\n"
                                   "RH g\n"
                                   "c3 g\n"
                                   "Frame g"},
                         {2, 4}),
                   30);
  bench.Tap(0, 3);
  bench.StepUntilCalm();
  EXPECT_EQ(bench.Board(), "- -\nRH -\nCage g\nCage g") << "the rocket is free and was not set off";

  bench.ItemAt(0, 1)->ExplodeByBlasterItem();
  EXPECT_EQ(bench.ItemAt(0, 1), nullptr);
}

// The first rocket goes to the cage, the next ones to what it holds; an empty one is worth only the first.
TEST(ContainersTest, RocketsForACageAndItsPiece) {
  BoardBench bench(Caged({.Board = "c2 Frame g g"}, {0}), 30);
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

// A new attempt takes cubes out of their cages and uses them again, at their full size.
TEST(ContainersTest, CagedCubesSurviveANewAttempt) {
  BoardBench bench(Caged({.Board = "y r\n"
                                   "y r"},
                         {0, 1, 2, 3}),
                   30);
  for (int attempt = 0; attempt < 3; ++attempt) {
    bench.Level().CurrentLevelBuilder->RetryLevel();
    bench.Step(120);
    EXPECT_EQ(bench.Board(), "Cage Cage\nCage Cage");
  }
  bench.Level().CurrentGrid->ExplodeCell(&bench.Cell(0, 0));
  bench.Step(15);
  EXPECT_EQ(bench.Board(), "Cage Cage\ny Cage");
  EXPECT_FLOAT_EQ(bench.ItemAt(0, 0)->Host().WorldScale().x, 1);
}

// The second barrel was drawn by its name, so nothing is in it.
TEST(ContainersTest, ABarrelLeavesWhatItsGroupSays) {
  LevelMetaData level = BoardBench::MakeLevel({.Board = "Group2 BarrelItem Group2 g g"});
  level.GroupList.push_back(
      {.Name = "group2", .Items = {{.Id = int(TiledEditorId::BarrelItem)}}, .BarrelWeights = "b:0,d:5"});
  BoardBench bench(level, 30);
  bench.ItemAt(2, 0)->ExplodeByBlasterItem();
  for (const char* left : {"Barrel2 Barrel2 Dg g g", "Barrel Barrel Dg g g", "Dg - Dg g g"}) {
    for (int x = 0; x < 2; ++x) bench.Level().CurrentGrid->ExplodeCell(&bench.Cell(x, 0));
    EXPECT_EQ(bench.Board(), left);
    bench.Step();
  }
  bench.Step(30);
  EXPECT_FLOAT_EQ(bench.ItemAt(0, 0)->Host().WorldScale().x, 1);
}

// Two cubes of the group touch the hat, and the last move is spent while the carrot is still in it.
TEST(ContainersTest, TheLastCarrotWinsTheLevel) {
  BoardBench bench({.Board = "r r g\n"
                             "r MagicHat g",
                    .Moves = 1,
                    .Goals = {{"carrotgoal", 1}}});
  bench.Tap(0, 0);
  EXPECT_EQ(bench.ItemAt(1, 0)->GetLayerCount(), 0);
  bench.StepUntilCalm();
  EXPECT_TRUE(bench.Level().LevelWon);
}

TEST(ContainersTest, HatsThrowUntilTheirGoalIsMet) {
  BoardBench bench({.Board = "MagicHat g\n"
                             "MagicHat g",
                    .Goals = {{"carrotgoal", 2}, {"duckgoal", 1}}});
  const auto hitBoth = [&] {
    for (int y = 0; y < 2; ++y) bench.Level().CurrentGrid->ExplodeCell(&bench.Cell(0, y));
    bench.Step();
  };
  hitBoth();
  hitBoth();
  EXPECT_EQ(bench.ItemAt(0, 0)->GetLayerCount(), -2) << "those on their way don't close the goal";
  EXPECT_EQ(bench.ItemAt(0, 0)->GetFireworksPriority(), FireworksPriority::NA);
  bench.StepUntilCalm();
  EXPECT_EQ(bench.Goals(), "Duck 1, Carrot 0");
  EXPECT_EQ(bench.Score(), 4 * 500);
  hitBoth();
  EXPECT_EQ(bench.Score(), 4 * 500);
  EXPECT_EQ(bench.Board(), "MagicHat g\nMagicHat g");
  EXPECT_EQ(bench.Holds(), "");
  EXPECT_GT(bench.ItemAt(0, 0)->GetSorting().Order, bench.ItemAt(0, 1)->GetSorting().Order);
}

}  // namespace
}  // namespace game
