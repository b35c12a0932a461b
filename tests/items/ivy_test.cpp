// Ivy takes one hit for the piece that it covers. It doesn't keep pieces from falling into or out of its
// cell.
#include <gtest/gtest.h>

#include <set>

#include "board/cell.h"
#include "board/level.h"
#include "board/tessary_grid.h"
#include "items/item.h"
#include "levels/tiled_editor_id.h"
#include "support/board_fixture.h"

namespace game {
namespace {

TEST(IvyTest, TakesOneHitForThePieceThatItCovers) {
  struct Case {
    const char* Name;
    const char* Board;
    int X, Y;
    const char* ExpectedBoard;
    int Score;
  };
  const Case cases[] = {
      // The green cubes remain as a pair, so the board isn't shuffled.
      {"a group that touches it with two cubes is one hit",
       "r c1~ g\n"
       "r r g",
       0, 0,
       "- Crate g\n"
       "- - g",
       30 + 500},
      {"a rocket that crosses it",
       "g . g\n"
       "RH ba~ ba",
       0, 0,
       "- . -\n"
       "g Balloon g",
       250 + 500 + 500},
      {"covered cubes don't belong to any group",
       "r~ r b\n"
       "b r b",
       1, 0,
       "r - b\n"
       "b - b",
       20 + 500},
  };
  for (const Case& test : cases) {
    BoardFixture bench({.Board = test.Board, .Goals = {{"ivygoal", 1}, {"duckgoal", 1}}});
    bench.Tap(test.X, test.Y);
    bench.StepUntilSettled();
    EXPECT_EQ(bench.Board(), test.ExpectedBoard) << test.Name;
    EXPECT_EQ(bench.Score(), test.Score) << test.Name;
    EXPECT_EQ(bench.Goals(), "Duck 1, Ivy 0") << test.Name;
  }
}

TEST(IvyTest, APieceThatWasCoveredEarnsItsPointsLater) {
  BoardFixture bench({.Board = "RH ba~ g g"});
  bench.Tap(0, 0);
  bench.StepUntilSettled();
  const int before = bench.Score();
  bench.Level().CurrentGrid->ExplodeCell(&bench.Cell(1, 0));
  EXPECT_EQ(bench.Score() - before, 500);
}

// Level files can name any piece as a cover, so the game has to ignore all but ivy.
TEST(IvyTest, IsTheOnlyPieceThatCanCoverACell) {
  BoardFixture bench({.Board = "b r r"});
  for (const TiledEditorId id : {TiledEditorId::Bomb, TiledEditorId::Crate, TiledEditorId::IvyItem}) {
    EXPECT_FALSE(bench.Cell(0, 0).HasCellItem());
    bench.Cell(0, 0).AddCellItem(id, bench.Level());
  }
  EXPECT_TRUE(bench.Cell(0, 0).HasCellItem());
}

// The leaves of neighbours overlap, so no two may have the same drawing order.
TEST(IvyTest, HasAUniqueOrderAndLooksDifferentFromItsNeighbours) {
  std::string board;
  for (int row = 0; row < 9; ++row) board += "y~ r~ y~ r~ y~ r~ y~ r~ y~\n";
  BoardFixture bench({.Board = board});
  std::set<int> orders;
  for (const Cell* cell : bench.Level().CurrentGrid->WalkOnExistings()) {
    const Item& ivy = *cell->CellItem();
    orders.insert(ivy.GetSorting().Order);
    EXPECT_EQ(ivy.Host().Find("Visuals/Ivy/Look1")->ActiveSelf(), (cell->X + cell->Y) % 2 == 0);
  }
  EXPECT_EQ(orders.size(), 81u);
}

}  // namespace
}  // namespace game
