// When and where jelly spreads.
#include "board/jelly_manager.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "items/jelly_item.h"
#include "items/solid_color_item.h"
#include "support/board_fixture.h"

namespace game {
namespace {

// Each case taps the cell at (0, 0).
TEST(JellyManager, SpreadsOnceInEachMoveThatDestroysNoJelly) {
  struct Case {
    const char* Name;
    const char* Board;
    int Moves;
    int Left;  // jellies after the move
  };
  const Case cases[] = {
      {"after a group", "b y b je\nr r g b", 9, 2},
      {"not when it was hit", "b y b b\nr r je b", 9, 0},
      {"not when a rocket hit it", "g b b y\nRH r g je", 9, 0},
      {"not when a disco ball exploded a cube beside it", "b y b g r je b je\nDr b g b y b g g", 9, 1},
      {"once after a rocket that set off a bomb", "g g b y b je\nRH r BO b r g", 9, 2},
      {"after a rocket in another row", "g je b b\nRH r g r", 9, 2},
      {"after two rockets", "g je g y\ng b b y\nRH RH g b", 9, 2},
      {"once, even if a marker sets off a rocket",
       "b r b g r b je\ng b g b g r .\nMy>2 + g RV r b .\ny y b r g b r", 9, 2},
      {"not when it was hit before a marker set off a rocket",
       "b r b g r b je\ng b g b g r .\nMy>2 + g RV r b .\ny y je r g b r", 9, 1},
      {"not with the last move", "b y b je\nr r g b", 1, 1},
      {"nowhere to go", "y y . je\nr r y .", 9, 1},
      {"not into obstacles and special items", "b b y BO\nr r MetalCrate je", 9, 1},
  };
  for (const Case& test : cases) {
    const int jellies = int(std::ranges::count(std::string_view(test.Board), 'j'));
    BoardFixture bench(
        {.Board = test.Board, .Moves = test.Moves, .Goals = {{"jellygoal", jellies}, {"duckgoal", 1}}});
    bench.Tap(0, 0);
    bench.StepUntilSettled();
    const std::string board = bench.Board();
    EXPECT_EQ(std::ranges::count(board, 'J'), test.Left) << test.Name << "\n" << board;
    EXPECT_EQ(bench.Goals(), "Duck 1, Jelly " + std::to_string(test.Left)) << test.Name;
    bench.Step(60);  // the new jelly may still be growing
    for (const auto* cube : LevelBuilder::Instance()->ItemContainer().GetAllInChildren<SolidColorItem>())
      EXPECT_TRUE(cube->CurrentCell()) << test.Name << ": a cube is still visible behind the new jelly";
  }
}

TEST(JellyManager, KeepsSpreadingAfterOneJellyWasDestroyed) {
  BoardFixture bench({.Board = "je y g b\n"
                               "b b y g\n"
                               "r r je y"});
  for (const auto& [x, left] : {std::pair{0, 1}, {2, 2}}) {
    bench.Tap(x, 0);
    bench.StepUntilSettled();
    const std::string board = bench.Board();
    EXPECT_EQ(std::ranges::count(board, 'J'), left) << board;
  }
}

}  // namespace
}  // namespace game
