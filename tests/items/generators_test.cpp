// Tests of elephants, which throw balloons, and fish, which blow bubbles. Both stop when there are enough for
// the level's goals.
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <iterator>
#include <sstream>

#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "items/balloon_generator_item.h"
#include "items/fish_item.h"
#include "items/generator_based_item.h"
#include "items/item_resources.h"
#include "shell/object_pool.h"
#include "support/board_fixture.h"

namespace game {
namespace {

// Each case taps the red cubes in the lowest row.
TEST(GeneratorsTest, ThrowWhatTheGoalStillNeeds) {
  const struct {
    const char* Name;
    const char* Board;
    BoardFixture::Goal Goal;
    int Expected;  // balloons or bubbles on the board
  } cases[] = {
      {"one balloon for each hit", "y r b y\nr b y b\ne1 r r g", {"balloongoal", 5}, 1},
      {"a group next to two elephants hits both", "y r b y\nr b y b\ne1 r r e2", {"balloongoal", 5}, 2},
      {"only one more balloon is needed", "ba y r b\ny r b y\ne1 r r e2", {"balloongoal", 2}, 2},
      {"only one is needed, and one elephant is behind a wall",
       "y r b y\nr b y b\ne1/a r r e2",
       {"balloongoal", 1},
       1},
      {"none if there are enough", "ba y r b\ny r b y\ne1 r r g", {"balloongoal", 1}, 1},
      {"none without a goal", "y r b y\nr b y b\ne1 r r g", {"duckgoal", 5}, 0},
      {"one bubble for each hit", "y r b y\nr b y b\nf1 r r g", {"bubblegoal", 5}, 1},
      {"only one more bubble is needed", "y* r b y\nr b y b\nf1 r r f2", {"bubblegoal", 2}, 2},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.Name);
    BoardFixture bench({.Board = c.Board,
                        .LinesBeforeBoard = "wall a 9 p",
                        .Goals = {c.Goal, {"duckgoal", 9}},
                        .Refill = "y r b g"});
    bench.Tap(1, 0);
    bench.StepUntilSettled();
    bench.Step(60 * 4);  // until everything that was thrown has landed
    const std::string board = bench.Board();
    std::istringstream pieces(board);
    const auto found =
        std::count_if(std::istream_iterator<std::string>(pieces), {},
                      [](const std::string& piece) { return piece == "Balloon" || piece.back() == '*'; });
    EXPECT_EQ(found, c.Expected) << board;
    EXPECT_EQ(bench.ActiveHolds(), "");
  }
}

TEST(GeneratorsTest, FaceTheSideTheyWereDrawnFor) {
  BoardFixture bench({.Board = "e1 f1 y y f2 e2"});
  for (const auto& [x, side] : {std::pair{0, 1}, {5, -1}})
    EXPECT_EQ(static_cast<BalloonGeneratorItem&>(*bench.ItemAt(x, 0)).Container->Scale().x, side);
  for (const auto& [x, side] : {std::pair{1, 1}, {4, -1}})
    EXPECT_EQ(static_cast<FishItem&>(*bench.ItemAt(x, 0)).Container->Scale().x, side);
}

// While the balloon is in flight, a bomb replaces the cube in its target cell.
TEST(GeneratorsTest, ABalloonFliesOnIfItsTargetIsNoLongerACube) {
  BoardFixture bench({.Board = "b y g b\ny b y g\ne1 r r b", .Goals = {{"balloongoal", 1}, {"duckgoal", 1}}});
  bench.Tap(1, 0);
  bench.Step(20);
  const auto cells = bench.Level().CurrentGrid->WalkOnExistings();
  const auto reserved = std::ranges::find_if(cells, &Cell::ReservedForGeneratorItem);
  ASSERT_NE(reserved, cells.end());
  Cell& target = **reserved;
  if (target.HasItem()) target.CurrentItem()->RemoveSelf();
  LevelBuilder::Instance()->CreateItemAtCell(ItemType::Bomb, target);
  bench.Step(60 * 5);
  EXPECT_EQ(BoardFixture::CodeOf(target), "BO") << bench.Board();
  EXPECT_NE(bench.Board().find("Balloon"), std::string::npos) << bench.Board();
  EXPECT_EQ(bench.ActiveHolds(), "");
}

// On its way down, a balloon passes the angle at which −180 degrees becomes 180.
TEST(GeneratorsTest, BalloonsDoNotSpinWhenTheyFlyDown) {
  BoardFixture bench({.Board = "e1 y\nr b\ny r\nb y\nr b\ny r"});
  const engine::Template& thrown = *bench.ItemAt(0, 5)->Resources->Animators[0];
  auto& balloon = *ObjectPool::Current().Spawn(thrown).Get<BalloonGeneratorThrowAnimation>();
  balloon.Prepare(bench.Cell(0, 5).GetFrozenPosition(), bench.Cell(1, 0), false,
                  [](Cell&) { return nullptr; });
  float turned = 0;  // in degrees, both ways added up
  for (int frame = 0; frame < 120; ++frame) {
    const float angle = balloon.Container->Rotation().z;
    bench.Step();
    turned += std::abs(balloon.Container->Rotation().z - angle);
  }
  EXPECT_GT(turned, 0);
  EXPECT_LT(turned, 360);
}

TEST(GeneratorsTest, BalloonsDoNotReplaceTheTargetsOfADiscoBall) {
  BoardFixture bench({.Board = "Dr r y r b b"});
  bench.Tap(0, 0);
  int cellCount = 0;
  for (; const Cell* cell = ItemGeneratorController::Instance()->GetRandomCell(); ++cellCount)
    EXPECT_FALSE(cell->HasItem() && cell->CurrentItem()->GetMatchType() == MatchType::Red)
        << cell->ToString();
  EXPECT_EQ(cellCount, 4);  // one of them is the cell that the disco ball has left
}

TEST(GeneratorsTest, BubblesAvoidCellsThatCannotBeFilled) {
  BoardFixture bench({.Board = "y r e1\n"
                               "f1 r -\n"
                               "b r -",
                      .Goals = {{"bubblegoal", 20}, {"duckgoal", 1}},
                      .Refill = "r"});
  for (int i = 0; i < 12; ++i) {
    bench.Tap(1, 1);
    bench.StepUntilSettled();
    bench.Step(120);
  }
  EXPECT_FALSE(bench.Cell(2, 0).HasBubble || bench.Cell(2, 1).HasBubble) << bench.Board();
  EXPECT_EQ(bench.ActiveHolds(), "");
}

}  // namespace
}  // namespace game
