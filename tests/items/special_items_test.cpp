// The effects of special items and combos on the board.
#include <gtest/gtest.h>

#include <algorithm>

#include "board/cell.h"
#include "board/level.h"
#include "items/horizontal_rocket_item.h"
#include "shell/camera_helper.h"
#include "support/board_fixture.h"

namespace game {
namespace {

struct Case {
  const char* Name;
  const char* Board;
  int X, Y;
  const char* ExpectedBoard;
  int Score;
  const char* Refill = "";
};

// A pair of cubes is left on each board, so that the board isn't shuffled.
TEST(SpecialItemsTest, ClearWhatTheyReachAndScoreOnce) {
  const Case cases[] = {
      {"a rocket sets off another one",
       "y r b g g\n"
       "r b g g b\n"
       "b y RH b RV\n"
       "y r b y r",
       2, 1,
       "- - - - -\n"
       "y r b g -\n"
       "r b g g -\n"
       "y r b y -",
       250 + 30 + 250 + 30},
      {"a bomb in the corner sets off a second one",
       "y r b g g\n"
       "r b y r b\n"
       "b BO r b y\n"
       "BO r b y r",
       0, 0,
       "- - - g g\n"
       "- - - r b\n"
       "- - - b y\n"
       "- r b y r",
       500 + 20 + 500 + 60},
      {"a disco ball clears its colour and spares a rocket",
       "y r b g g\n"
       "r b y r b\n"
       "b y Dr b RH\n"
       "y r b y r",
       2, 1,
       "- - - - -\n"
       "y - b g g\n"
       "b b y b b\n"
       "y y b y RH",
       1000 + 50},
      {"two rockets over a hole",
       "y r b g g\n"
       "r b . r b\n"
       "b RH RV b y\n"
       "y r b y r",
       2, 1,
       "- - - - -\n"
       "y r . g g\n"
       "r b - r b\n"
       "y r - y r",
       250 + 250 + 500 + 50},
      {"two bombs reach three cells to each side",
       "y r b g y r b r y\n"
       "r BO BO r b y r g g",
       1, 0,
       "- - - - - r b r y\n"
       "- - - - - y r g g",
       500 + 500 + 1000 + 80},
      {"a disco ball combo without targets scores twice",
       "y b g g\n"
       "b Dr RH y",
       1, 0,
       "y - - g\n"
       "b b g y",
       2500 + 3750},
      {"two disco balls clear the board without other explosions",
       "y r b g g\n"
       "r b y r b\n"
       "b Dy Dr b BO\n"
       "y r b RV r",
       2, 1,
       "g g g g g\n"
       "g g g g g\n"
       "g g g g g\n"
       "g g g g g",
       1000 + 1000 + 8000 + 160, "g"},
  };
  for (const Case& test : cases) {
    BoardFixture bench({.Board = test.Board, .Moves = 20, .Refill = test.Refill});
    bench.Tap(test.X, test.Y);
    EXPECT_EQ(bench.MovesLeft(), 19);
    bench.StepUntilSettled();
    EXPECT_EQ(bench.Board(), test.ExpectedBoard) << test.Name;
    EXPECT_EQ(bench.Score(), test.Score) << test.Name;
    EXPECT_EQ(bench.ActiveHolds(), "") << test.Name;
  }
}

// Returns a board of nine by nine cubes. The only pair is in the lower right corner; it keeps the board from
// being shuffled.
std::string FullBoard(const char* atFourFour, const char* atFiveFour) {
  std::string board;
  for (int y = 8; y >= 0; --y)
    for (int x = 0; x < 9; ++x) {
      const bool isMiddle = y == 4 && (x == 4 || x == 5);
      const int color = x == 8 && y == 0 ? 0 : (x + y) % 3;
      board += isMiddle ? (x == 4 ? atFourFour : atFiveFour) : std::string(1, "yrb"[color]);
      board += x < 8 ? ' ' : '\n';
    }
  return board;
}

TEST(SpecialItemsTest, ABombAndARocketClearThreeRowsAndThreeColumnsAndScoreOnce) {
  BoardFixture bench({.Board = FullBoard("BO", "RH"), .Refill = "g"});
  bench.Tap(4, 4);
  std::vector<int> scores{0};
  for (int i = 0; i < 300; ++i) {
    bench.Step();
    if (bench.Score() != scores.back()) scores.push_back(bench.Score());
  }
  constexpr int cells = 3 * 9 + 3 * 9 - 3 * 3, cubes = cells - 2;
  EXPECT_EQ(scores, (std::vector<int>{0, 500 + 250 + 750 + cubes * 10}))
      << "the bomb, the rocket, their combo and the cubes";
  EXPECT_EQ(std::ranges::count(bench.Board(), 'g'), cells);
  EXPECT_EQ(bench.ActiveHolds(), "");
}

TEST(SpecialItemsTest, TheHeadsOfARocketFlyOutOfSight) {
  for (const char* code : {"RH", "RV"}) {
    SCOPED_TRACE(code);
    BoardFixture bench({.Board = std::string("y r b\nb ") + code + " r\ny y r"});
    const auto& rocket = static_cast<HorizontalRocketItem&>(*bench.ItemAt(1, 1));
    const auto isVisible = [](const engine::Node& head) {
      const engine::Vec3 at = head.WorldPosition();
      return std::abs(at.x) < CameraHelper->Right.x && std::abs(at.y) < CameraHelper->Top.y;
    };
    bench.Tap(1, 1);
    EXPECT_TRUE(bench.StepUntil([&] { return !isVisible(*rocket.Head1) && !isVisible(*rocket.Head2); }));
  }
}

// Every cube of the disco ball's colour becomes a rocket or a bomb. All of them must explode, even if some
// are hit by others first.
TEST(SpecialItemsTest, ADiscoBallComboTransformsItsColour) {
  for (const char* other : {"RH", "BO"}) {
    BoardFixture bench({.Board = FullBoard("Dr", other), .Goals = {{"redcubegoal", 100}}, .Refill = "g"});
    bench.Tap(4, 4);
    bench.StepUntilSettled();
    EXPECT_EQ(bench.Goals(), "SolidColor2 73") << other << ": a third of the 81 cubes are red";
    EXPECT_EQ(bench.Board().find_first_of("rRB"), std::string::npos) << other;
    EXPECT_EQ(bench.ActiveHolds(), "") << other;
  }
}

// The first move lets the blue cube fall out from under the ivy. If the combo fell into its place, the ivy
// would keep it from exploding.
TEST(SpecialItemsTest, ADiscoBallComboExplodesWhereItWasMerged) {
  BoardFixture bench({.Board = "Dr BO\n"
                               "b~ g\n"
                               "- g"});
  bench.Tap(0, 2);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Board(), "- -\n-~ g\nb g");
}

// The targeted cubes are removed while the rays are in flight, and the giant duck above falls into their
// cells.
TEST(SpecialItemsTest, NoRayTransformsAPartOfABigPiece) {
  for (int moment = 20; moment < 50; moment += 2) {
    BoardFixture bench({.Board = "+ + y y\n"
                                 "GD + b b\n"
                                 "r r Dr RH\n"
                                 "g b y b"});
    bench.Tap(2, 1);
    bench.Step(moment);
    for (const int x : {0, 1}) {
      if (Item* cube = bench.ItemAt(x, 1)) cube->RemoveSelf();
      bench.Cell(x, 1).SetCurrentItem(nullptr);
    }
    bench.StepUntilSettled();
    EXPECT_EQ(bench.Board(),
              "- - - -\n"
              "GiantDuck GiantDuck y y\n"
              "GiantDuck GiantDuck b b\n"
              "g b y b")
        << moment;
    EXPECT_EQ(bench.ActiveHolds(), "");
  }
}

// The lower duck is rescued while the ray is in flight. The red cube and the upper duck fall, so the ray
// finds the duck in the cell of the cube.
TEST(SpecialItemsTest, NoRayTransformsADuck) {
  for (const char* other : {"RH", "BO"}) {
    BoardFixture bench({.Board = std::string("d1 b y g\n"
                                             "r g b y\n"
                                             "d1 b g b\n"
                                             "y y Dr ") +
                                 other});
    bench.Tap(0, 0);
    bench.Tap(2, 0);
    bench.StepUntilSettled();
    EXPECT_EQ(bench.Goals(), "Duck 99") << other << ": only the lower duck has reached the bottom";
    EXPECT_EQ(bench.CodeOf(bench.Cell(0, 1)), "Duck") << other << "\n" << bench.Board();
  }
}

// Each rocket hits every cell that it crosses, and the can toss counts every hit: four from the two rockets
// that fly to the right, two from the one that flies up, and one from the one that flies down.
TEST(SpecialItemsTest, ABombAndARocketKnockOffACanForEachRocketThatCrosses) {
  BoardFixture bench({.Board = "y r g + + b\n"
                               "r BO RH CanToss + y\n"
                               "g b y r g g",
                      .Goals = {{"cangoal", 9}}});
  bench.Tap(2, 1);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Goals(), "CanToss 2") << bench.Board();
}

// A cover takes the hit for the special item below. StartAutoExplode must neither explode a covered item nor
// block the board.
TEST(SpecialItemsTest, DoNotExplodeWhileCovered) {
  BoardFixture bench({.Board = "g g y r b\n"
                               "r RH b BO~ r"});
  auto& bomb = static_cast<SpecialItem&>(*bench.ItemAt(3, 0));
  bomb.StartRoutine(bomb.StartAutoExplode({}));
  bench.StepUntilSettled();
  EXPECT_EQ(bench.ActiveHolds(), "");
  bench.Tap(1, 0);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Board(),
            "- - - r -\n"
            "g g y BO b");
  EXPECT_EQ(bench.Score(), 250 + 500 + 30);
  EXPECT_EQ(bench.ActiveHolds(), "");
}

}  // namespace
}  // namespace game
