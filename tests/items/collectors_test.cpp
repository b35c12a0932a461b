// Blasters and walls, and the cubes that fly into them.
#include <gtest/gtest.h>

#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "engine/animator.h"
#include "engine/collider.h"
#include "engine/sprite.h"
#include "items/can_cast_shadow_component.h"
#include "items/item.h"
#include "levels/tiled_editor_id.h"
#include "support/board_fixture.h"

namespace game {
namespace {

// The blaster "My>2" fires to the right once it has collected two yellow cubes. The two green cubes leave a
// possible move, so the board isn't shuffled.
TEST(CollectorsTest, AFullBlasterClearsItsLine) {
  BoardFixture bench({.Board = "b r r b . .\n"
                               "My>2 + c3 [c2] . .\n"
                               "y y b r g g",
                      .Goals = {{"crategoal", 9}}});
  bench.Tap(0, 0);
  EXPECT_EQ(bench.ActiveHolds(), "taps 1") << "the player must wait until the blaster has fired";
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Board(), "- - - - . .\n- - r b . .\nb r b r g g");
  EXPECT_EQ(bench.Goals(), "Crate 7");
  EXPECT_EQ(bench.Score(), 20 + 500 + 500) << "the cage earns no points, but its content does";
  EXPECT_EQ(bench.ActiveHolds(), "");
}

// Each piece earns its points exactly once, no matter which class adds them. Ducks earn theirs only when they
// are rescued.
TEST(CollectorsTest, ABlasterEarnsThePointsOfWhatItDestroys) {
  const struct {
    const char* Name;
    const char* Upper;  // the cells in front of the blaster
    const char* Lower;  // the cells below them
    int Score;
  } cases[] = {{"soap", ". so .", ". . .", 500},
               {"a rocket, which hits the cube below", ". RV .", ". b .", 250 + 10},
               {"a giant piñata", ". + +", ". GP +", 5000},
               {"a duck in a cage", ". [d1] .", ". b .", 0},
               {"ivy and the cube that it covers", ". y~ .", ". . .", 500 + 10},
               {"a rocket in a cage, which hits the cube below", ". [RV] .", ". b .", 250 + 10},
               {"four sodas", ". + +", ". S4 +", 4 * 1000}};
  for (const auto& c : cases) {
    BoardFixture bench(
        {.Board = "Mg>2 + " + std::string(c.Upper) + "\n. . " + c.Lower + "\ng g . . .\nr r . . ."});
    bench.Tap(0, 1);
    bench.StepUntilSettled();
    EXPECT_EQ(bench.Score(), 2 * 10 + c.Score) << c.Name << "\n" << bench.Board();
  }
}

TEST(CollectorsTest, FullBlastersFireOneAfterAnother) {
  BoardFixture bench({.Board = "c1 c1 . . g g\n"
                               "+ + . . . .\n"
                               "My^2 My^2 . . . .\n"
                               "y y y y . .\n",
                      .Goals = {{"crategoal", 9}}});
  bench.Tap(0, 0);
  std::vector<int> frames;
  std::string goals = bench.Goals();
  for (int frame = 0; frame < 60 * 8; ++frame) {
    bench.Step();
    if (std::exchange(goals, bench.Goals()) != goals) frames.push_back(frame);
  }
  ASSERT_EQ(frames.size(), 2u) << goals;
  EXPECT_GT(frames[1] - frames[0], 60) << "the second blaster must wait for more than a second";
  EXPECT_EQ(bench.ActiveHolds(), "");
}

// Wall a covers the cells that end in "/a". It disappears once it has collected two red cubes.
TEST(CollectorsTest, AFullWallReleasesWhatItHides) {
  BoardFixture bench({.Board = "r r . . g\n"
                               "b/a* [y]/a . . g\n"
                               "c1/a -/a - . .\n"
                               "st/a st/a st . .",
                      .LinesBeforeBoard = "wall a 2 r",
                      .Goals = {{"stonegoal", 9}}});
  Cell &bubble = bench.Cell(0, 2), &covered = bench.Cell(0, 1);
  covered.AddCellItem(TiledEditorId::IvyItem, bench.Level());
  EXPECT_FALSE(bubble.BubbleSpriteRenderer->Enabled());
  bench.Level().CurrentGrid->ExplodeCell(&bubble);  // only cubes can break the wall
  bench.Tap(0, 3);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Board(),
            "- - . . g\n"
            "b* Cage . . g\n"
            "Crate~ - - . .\n"
            "Stone5 Stone5 Stone5 . .");
  EXPECT_TRUE(bubble.BubbleSpriteRenderer->Enabled());
  EXPECT_EQ(bench.ActiveHolds(), "");

  // The two stones behind the wall form one object with the third, so breaking one breaks them all.
  for (int hit = 0; hit < 5; ++hit, bench.Step()) bench.Level().CurrentGrid->ExplodeCell(&bench.Cell(0, 0));
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Goals(), "Stone 6");
}

TEST(CollectorsTest, ReleasedPiecesShowTheirCurrentState) {
  BoardFixture bench({.Board = "r r . g\n"
                               "co/a [jo]/a . g\n"
                               "b/a jo/a . b",
                      .LinesBeforeBoard = "wall a 2 r"});
  bench.Tap(0, 2);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Board(), "- - . g\nCoconut2 Cage . g\nb Diamond . b");
  EXPECT_TRUE(bench.ItemAt(0, 1)->GetShadowCaster()->ShadowSpriteRenderer->Host().Active());
  for (const Item* jewel : {bench.ItemAt(1, 0), bench.ItemAt(1, 1)->GetSubItem()})
    EXPECT_TRUE(jewel->Host().Get<engine::Animator>()->IsInState("DiamondOpenAnimation"));
}

// Restarts the level between the tap and the blaster's flight. Each round restarts it one frame later than
// the previous round.
TEST(CollectorsTest, AFullBlasterDoesNotAffectTheNextAttempt) {
  for (int frames = 1; frames < 90; ++frames) {
    BoardFixture bench({.Board = "r r b\nMy>2 + b\ny y g"});
    bench.Tap(0, 0);
    bench.Step(frames);
    LevelBuilder::Instance()->RetryLevel();
    bench.Step(60 * 4);
    EXPECT_EQ(bench.Board(), "r r b\nBlaster Blaster b\ny y g") << frames;
    EXPECT_EQ(bench.ActiveHolds(), "") << frames;
  }
}

TEST(CollectorsTest, TheLastMoveCanWinByDestroyingAWall) {
  BoardFixture bench({.Board = "r r\nd1/a b/a",
                      .LinesBeforeBoard = "wall a 2 r",
                      .Moves = 1,
                      .Goals = {{"duckgoal", 1}},
                      .Refill = "y b"});
  bench.Tap(0, 1);
  EXPECT_TRUE(bench.StepUntil([&] { return bench.Level().LevelWon(); }));
}

// If the initial board has no pair, one is created, but only from cubes that can be tapped.
TEST(CollectorsTest, AWallIsNotMistakenForTheCubeBehindIt) {
  BoardFixture bench({.Board = "1 1/a", .LinesBeforeBoard = "wall a 9 r", .Refill = "y"});
  EXPECT_EQ(bench.Board(), "y Wall");
}

// Level files may contain invalid properties. The left blaster can't be created because it points in a
// diagonal direction. The right one has a capacity of 0, which counts as 1.
TEST(CollectorsTest, InvalidPropertiesAreCorrected) {
  LevelMetaData level = BoardFixture::MakeLevel({.Board = "y y\n- -\nMy^2 My^2"});
  const auto change = [&](size_t cell, std::string_view key, int value) {
    for (MapFieldEntry& entry : level.CellList[cell].TiledObject->Properties)
      if (entry.key == key) entry.value = std::to_string(value);
  };
  constexpr size_t left = 4, right = 5;  // the cells of the lowest row
  change(left, "direction", Index(Direction::LeftUp));
  change(right, "capacity", 0);
  BoardFixture bench(level);
  EXPECT_EQ(bench.Board(), "y y\n- Blaster\n- Blaster");
  bench.Tap(0, 2);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Board(), "- -\n- -\n- -");
}

}  // namespace
}  // namespace game
