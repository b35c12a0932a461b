// Soda stands, which lose a bottle with each hit. Also tests the giant piñata, an elephant on a rope.
#include <gtest/gtest.h>

#include "board/cell.h"
#include "board/level.h"
#include "board/tessary_grid.h"
#include "engine/animator.h"
#include "items/item.h"
#include "support/board_fixture.h"

namespace game {
namespace {

struct Case {
  const char* Name;
  const char* Board;
  int Row;  // of the tap, which is in the first column
  int Score;
  const char* Goals;
};

TEST(SodasTest, LoseAtMostOneBottlePerTap) {
  const Case cases[] = {
      {"a group takes one bottle of its colour",
       "r + + g\n"
       "r S4 + g\n"
       "r r b g",
       0, 40 + 1000, "GiantPinata 2, Soda 9"},
      {"a stand with four bottles has no purple one",
       "p + + g\n"
       "p S4 + g",
       0, 20, "GiantPinata 2, Soda 10"},
      {"a stand with five bottles has a purple one",
       "p + + g\n"
       "p S5 + g",
       0, 20 + 1000, "GiantPinata 2, Soda 9"},
      {"a stand of one colour ignores other colours",
       "r + + g\n"
       "r Sb + g",
       0, 20, "GiantPinata 2, Soda 10"},
      {"two cubes that touch the stand take only one bottle",
       "b + + g\n"
       "b Sb + g",
       0, 20 + 1000, "GiantPinata 2, Soda 9"},
      {"a rocket through two cells is one hit",
       "y + + g\n"
       "RH Sb + .\n"
       "y y r g",
       1, 250 + 1000, "GiantPinata 2, Soda 9"},
      {"groups don't affect the elephant",
       "r + + g\n"
       "r GP + g",
       0, 20, "GiantPinata 2, Soda 10"},
  };
  for (const Case& test : cases) {
    BoardFixture bench({.Board = test.Board, .Goals = {{"sodagoal", 10}, {"giantpinatagoal", 2}}});
    bench.Tap(0, test.Row);
    bench.StepUntilSettled();
    EXPECT_EQ(bench.Score(), test.Score) << test.Name;
    EXPECT_EQ(bench.Goals(), test.Goals) << test.Name;
    EXPECT_EQ(bench.ActiveHolds(), "") << test.Name;
  }
}

// Hits all four cells in the same frame, which counts as one hit. Then waits long enough for the next hit to
// count.
void HitAllCells(BoardFixture& bench) {
  for (int cell = 0; cell < 4; ++cell)
    bench.Level().CurrentGrid->AdminClickTool(bench.ItemAt(cell % 2, cell / 2),
                                              &bench.Cell(cell % 2, cell / 2));
  bench.Step(13);
}

TEST(SodasTest, DisappearWithTheLastHit) {
  struct {
    const char* Piece;
    int Hits;
    const char* Goals;
    int Score;
  } const cases[] = {{"S4", 4, "GiantPinata 2, Soda 5", 4000},
                     {"S5", 5, "GiantPinata 2, Soda 4", 5000},
                     {"Sr", 4, "GiantPinata 2, Soda 5", 4000},
                     {"GP", 3, "GiantPinata 1, Soda 9", 5000}};
  for (const auto& test : cases) {
    BoardFixture bench({.Board = std::string("+ + g\n") + test.Piece + " + g",
                        .Goals = {{"sodagoal", 9}, {"giantpinatagoal", 2}}});
    for (int left = test.Hits; left > 0; --left) {
      ASSERT_TRUE(bench.ItemAt(1, 1)) << test.Piece;
      EXPECT_EQ(bench.ItemAt(1, 1)->GetLayerCount(), left) << test.Piece;
      HitAllCells(bench);
    }
    EXPECT_EQ(bench.Board(), "- - g\n- - g") << test.Piece;
    EXPECT_EQ(bench.Goals(), test.Goals);
    EXPECT_EQ(bench.Score(), test.Score) << test.Piece;
  }
}

// The score doesn't include the first bottle. The blaster would add the points for it, but this test has no
// blaster and only calls ExplodeByBlasterItem.
TEST(SodasTest, LoseAllBottlesToABlaster) {
  BoardFixture bench({.Board = "+ + + +\n"
                               "S5 + GP +\n"
                               "g g g g",
                      .Goals = {{"sodagoal", 9}, {"giantpinatagoal", 2}}});
  bench.ItemAt(1, 2)->ExplodeByBlasterItem();
  EXPECT_EQ(bench.Score(), 4 * 1000);
  bench.ItemAt(3, 2)->ExplodeByBlasterItem();
  EXPECT_EQ(bench.Goals(), "GiantPinata 1, Soda 4");
  EXPECT_EQ(bench.Board(), "- - - -\n- - - -\ng g g g");
}

// The elephant swings away from a hit, then hangs still again.
TEST(SodasTest, TheElephantSwingsAwayFromHits) {
  BoardFixture bench({.Board = "+ + g\n"
                               "GP + g"});
  const auto& swing = *bench.ItemAt(0, 0)->Host().Get<engine::Animator>();
  bench.ItemAt(0, 0)->InformToBeExplodedBySpecialItem(nullptr, Direction::Left);
  bench.Level().CurrentGrid->ExplodeCell(&bench.Cell(0, 0));
  EXPECT_TRUE(swing.IsInState("SwingRight1"));
  bench.Step(30);
  bench.ItemAt(1, 1)->InformToBeExplodedBySpecialItem(nullptr, Direction::None);
  bench.Level().CurrentGrid->ExplodeCell(&bench.Cell(1, 1));
  EXPECT_TRUE(swing.IsInState("SwingLeft2"));
  bench.Step(120);
  EXPECT_TRUE(swing.IsInState("Hang"));
}

}  // namespace
}  // namespace game
