// Saucers: when they rise, and when they leave the board.
#include <gtest/gtest.h>

#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "engine/node.h"
#include "engine/sprite.h"
#include "items/item.h"
#include "play/collect_animation.h"
#include "shell/object_pool.h"
#include "support/board_fixture.h"

namespace game {
namespace {

struct Case {
  const char* Name;
  const char* Board;
  int Row;  // of the tap, which is in the last column
  const char* ExpectedBoard;
};

TEST(UfoTest, RisesOncePerTurn) {
  const Case cases[] = {
      {"the saucer swaps places with the piece above it",
       "b r . g\n"
       "y b . g\n"
       "uf b . p\n"
       "mc c1 . p",
       0,
       "b r . -\n"
       "Ufo b . -\n"
       "y b . g\n"
       "MetalCrate Crate . g"},
      {"it can't swap with fixed pieces or another saucer",
       "uf c1 . g\n"
       "uf uf . g\n"
       "c1 c1 . p\n"
       "c1 c1 . p",
       0,
       "Ufo Crate . -\n"
       "Ufo Ufo . -\n"
       "Crate Crate . g\n"
       "Crate Crate . g"},
      {"it doesn't rise in a turn in which it falls, because the tapped group extends below it",
       "b r g g\n"
       "b uf g r\n"
       "y p p p\n"
       "c1 mc r r",
       1,
       "b - - -\n"
       "b r g g\n"
       "y Ufo g r\n"
       "Crate MetalCrate r r"},
  };
  for (const Case& test : cases) {
    BoardFixture bench({.Board = test.Board});
    bench.Tap(3, test.Row);
    bench.StepUntilSettled();
    bench.Step(60);  // until the saucer has risen
    EXPECT_EQ(bench.Board(), test.ExpectedBoard) << test.Name;
    EXPECT_EQ(bench.ActiveHolds(), "") << test.Name;
  }
}

// The saucer leaves from the lowest cell. Nothing may fall into this cell before the saucer has taken off.
TEST(UfoTest, FliesToItsGoalFromTheLowestCell) {
  BoardFixture bench({.Board = "b g\n"
                               "uf g\n"
                               "r g\n"
                               "r g",
                      .Goals = {{"ufogoal", 2}}});
  bench.Tap(0, 0);
  ASSERT_TRUE(bench.StepUntil([&] { return bench.Board() == "- g\n- g\nb g\n- g"; }));
  EXPECT_FALSE(bench.Cell(0, 0).CanItemsFallInside());
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Board(), "- g\n- g\n- g\nb g");
  EXPECT_EQ(bench.Goals(), "Ufo 1");
  EXPECT_EQ(bench.Score(), 20 + 2500);
  EXPECT_EQ(bench.ActiveHolds(), "");
}

// The second saucer reuses the flying copy of the first one.
TEST(UfoTest, IsVisibleOnItsWayToTheGoalWhateverFlewBefore) {
  BoardFixture bench({.Board = "- uf g\n"
                               "uf r r",
                      .Goals = {{"ufogoal", 2}}});
  const auto flight = [] { return ObjectPool::Current().Host().GetInChildren<CollectAnimation>(); };
  ASSERT_TRUE(bench.StepUntil([&] { return flight() != nullptr; }));
  bench.StepUntilSettled();
  bench.Tap(1, 0);
  ASSERT_TRUE(bench.StepUntil([&] { return flight() != nullptr; }));
  const engine::Node& saucer = *flight()->AnimationTransform;
  const auto* picture = saucer.GetInChildren<engine::Sprite>();
  EXPECT_TRUE(picture && picture->IsLive());
  EXPECT_EQ(saucer.Rotation().z, 0) << "the first saucer has turned";
}

TEST(UfoTest, LeavesItsCellFreeIfNoGoalNeedsIt) {
  BoardFixture bench({.Board = "b g\n"
                               "uf g"});
  bench.StepUntilSettled();
  EXPECT_EQ(bench.ActiveHolds(), "");
  EXPECT_EQ(bench.Board(), "- g\nb g");
}

// The saucer falls into a cell with a bubble (*) and ivy (~).
TEST(UfoTest, WaitsUnderACoverWhateverHitsIt) {
  BoardFixture bench({.Board = "uf g g b b\n"
                               "-*~ . . . .",
                      .Goals = {{"ufogoal", 1}, {"bubblegoal", 1}}});
  bench.Tap(3, 1);
  bench.Step(60);
  EXPECT_EQ(bench.Board(), "- g g - -\nUfo*~ . . . .");
  bench.ItemAt(0, 0)->ExplodeByBlasterItem();
  EXPECT_EQ(bench.Board(), "- g g - -\nUfo~ . . . .");
  bench.Cell(0, 0).ExplodeCellItemWithBlaster();
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Goals(), "Bubble 0, Ufo 0");
}

// While the saucer swaps places with the piece above it, the player removes the pieces below. The swapped
// piece must then fall without ever moving up.
TEST(UfoTest, PiecesCanFallDuringASwap) {
  BoardFixture bench({.Board = "b r . g\n"
                               "b r . g\n"
                               "uf r . p\n"
                               "y y . p\n"
                               "mc mc . c1"});
  Item& partner = *bench.ItemAt(0, 3);
  bench.Tap(3, 1);
  ASSERT_TRUE(bench.StepUntil([&] { return bench.ItemAt(0, 2) == &partner; }));
  bench.Tap(0, 1);
  float height = partner.Host().WorldPosition().y;
  for (int i = 0; i < 60; ++i, bench.Step()) {
    EXPECT_LE(partner.Host().WorldPosition().y, height + 0.001f);
    height = partner.Host().WorldPosition().y;
  }
  bench.StepUntilSettled();
  EXPECT_EQ(bench.ItemAt(0, 1), &partner);
  EXPECT_FLOAT_EQ(height, bench.Cell(0, 1).GetFrozenPosition().y);
  EXPECT_EQ(bench.ActiveHolds(), "");
}

// The new attempt starts a second after the board has come to rest. The saucer takes off during this second.
TEST(UfoTest, ItsFlightDoesNotReachTheNextAttempt) {
  BoardFixture bench({.Board = "uf y\n"
                               "mc y",
                      .Goals = {{"ufogoal", 1}, {"yellowcubegoal", 5}}});
  bench.Tap(1, 0);
  LevelBuilder::Instance()->RetryLevel();
  bench.StepUntilSettled();
  bench.Step(50);
  bench.Level().CurrentGrid->AdminClickTool(bench.ItemAt(0, 1), &bench.Cell(0, 1));
  bench.Step(30);
  EXPECT_EQ(bench.Goals(), "Ufo 1, SolidColor1 5");
  bench.Step(200);
  EXPECT_EQ(bench.Goals(), "Ufo 1, SolidColor1 5");
}

}  // namespace
}  // namespace game
