// Falling pieces, and new ones that enter from above.
#include <gtest/gtest.h>

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "engine/node.h"
#include "items/item.h"
#include "levels/tiled_editor_id.h"
#include "play/shake_animation.h"
#include "support/board_fixture.h"

namespace game {
namespace {

// Nothing falls until StartRunning is called. Then whole stacks move down by one cell per frame, and skip
// holes in one step. Their pictures follow more slowly.
TEST(FallsTest, MoveStacksOverHolesOnceTheLevelHasStarted) {
  BoardFixture bench({.Board = "y b r\n"
                               "r y g\n"
                               "- . g\n"
                               "- . b\n"
                               "g - b"});
  bench.Step(30);
  EXPECT_EQ(bench.Board(), "y b r\nr y g\n- . g\n- . b\ng - b");

  FallManager::StartRunning();
  bench.Step();
  EXPECT_EQ(bench.Board(), "- - r\ny b g\nr . g\n- . b\ng y b");
  bench.Step();
  EXPECT_EQ(bench.Board(), "- - r\n- b g\ny . g\nr . b\ng y b");
  EXPECT_EQ(bench.ActiveHolds(), "falls 4") << "two cubes fall in each of the first two columns";
  const float halfWay = bench.ItemAt(1, 0)->Host().WorldPosition().y;
  EXPECT_GT(halfWay, bench.Cell(1, 0).GetFrozenPosition().y + 2)
      << "the picture must not jump to the new cell";

  bench.StepUntilSettled();
  for (const Cell* cell : bench.Level().CurrentGrid->WalkOnExistings())
    if (cell->HasItem()) {
      EXPECT_EQ(cell->CurrentItem()->Host().WorldPosition(), cell->GetFrozenPosition());
      EXPECT_FALSE(cell->CurrentItem()->IsFalling);
    }
}

// The tapped rocket is alone in its row, so it hits nothing.
TEST(FallsTest, StartWithTheFirstMoveEvenIfItHitsNothing) {
  BoardFixture bench({.Board = "y g\nRH .\nr b", .Refill = "y"});
  bench.Tap(0, 1);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Board(), "y g\ny .\nr b");
}

// The board shakes after heavy hits. While it is shaking, pieces may land and a new attempt may start.
TEST(FallsTest, EndInTheRightPlacesWhileTheBoardShakes) {
  BoardFixture bench({.Board = "y b r\nr y g\n- - -\n- - b", .Refill = "g"});
  engine::Node& board = LevelBuilder::Instance()->Host();
  const auto shake = [&] {
    constexpr float seconds = 2, distance = 0.3f;
    ShakeAnimation::Shake(board, seconds, distance, distance, ShakeAnimation::Direction::XY);
  };
  const auto isAtRest = [&] { return !board.Get<ShakeAnimation>(); };
  const engine::Vec3 position = bench.Cell(0, 0).GetFrozenPosition();
  FallManager::StartRunning();
  shake();
  bench.StepUntilSettled();
  ASSERT_FALSE(isAtRest()) << "the pieces must land while the board shakes";
  ASSERT_TRUE(bench.StepUntil(isAtRest));
  for (const Cell* cell : bench.Level().CurrentGrid->WalkOnExistings())
    EXPECT_EQ(cell->CurrentItem()->Host().WorldPosition(), cell->GetFrozenPosition());

  shake();
  bench.Step(5);
  LevelBuilder::Instance()->RetryLevel();
  EXPECT_EQ(bench.Cell(0, 0).GetFrozenPosition(), position) << "a new attempt must not start off centre";
}

TEST(FallsTest, DoNotEnterAClosedCellOrABlockedBoard) {
  BoardFixture bench({.Board = "y b\n- -\n- -", .Refill = "g"});
  FallManager::StartRunning();
  engine::Hold closed = bench.Cell(0, 1).RejectsFallInside();
  engine::Hold blocked = FallManager::IncreaseWaitingFallBlocker();
  bench.Step(10);
  EXPECT_EQ(bench.Board(), "y b\n- -\n- -");
  blocked.Release();
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Board(), "y g\n- g\n- b");
  closed.Release();
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Board(), "g g\ng g\ny b");
}

// While a balloon from a generator is flying to a cell, nothing falls into that cell. When the balloon lands,
// it replaces the piece in the cell, which counts towards its goal.
TEST(FallsTest, DoNotEnterACellReservedForAnotherPiece) {
  BoardFixture bench({.Board = "y y\n- r", .Goals = {{"redcubegoal", 5}, {"duckgoal", 1}}});
  FallManager::StartRunning();
  for (const int x : {0, 1}) bench.Cell(x, 0).ReserveForItem(ItemType::Balloon);
  bench.Step(10);
  EXPECT_EQ(bench.Board(), "y y\n- r");
  for (const int x : {0, 1}) bench.Cell(x, 0).ApplyReservedItem();
  EXPECT_EQ(bench.Board(), "y y\nBalloon Balloon");
  EXPECT_EQ(bench.Goals(), "Duck 1, SolidColor2 4");
  EXPECT_EQ(bench.Level().ItemCounts[size_t(Index(ItemType::SolidColor2))], 0);
  bench.Step(60);  // until the balloons no longer wobble
  EXPECT_EQ(bench.ActiveHolds(), "");
  EXPECT_EQ(bench.ItemAt(0, 0)->Host().Scale(), engine::Vec3(1, 1, 1));
}

// New pieces enter one after another and never overlap.
TEST(FallsTest, KeepThePiecesOfAColumnApart) {
  BoardFixture bench({.Board = "-\n-\n-\n-\n-\n-\n-\n-", .Refill = "g b"});
  FallManager::StartRunning();
  const auto height = [&](int y) { return bench.ItemAt(0, y)->Host().WorldPosition().y; };
  const auto hasLanded = [&] {
    for (int y = 0; y < 7; ++y)
      if (bench.ItemAt(0, y) && bench.ItemAt(0, y + 1))
        EXPECT_GT(height(y + 1) - height(y), 0.99f) << "row " << y << "\n" << bench.Board();
    return bench.ItemAt(0, 7) && bench.IsSettled();
  };
  EXPECT_TRUE(bench.StepUntil(hasLanded));
}

// --- New pieces ---

GroupMetaData Group(const char* name, int ratio, TiledEditorId piece) {
  return {.Name = name, .Ratio = ratio, .Items = {{.Id = Index(piece)}}, .UseForDrop = 1};
}

GroupMetaData With(GroupMetaData group, auto GroupMetaData::* field, auto value) {
  group.*field = std::move(value);
  return group;
}

// Each case taps the three red cubes, then the cell on the right. The blue group has a weight of 0. Unless it
// has a DropInterval, it supplies pieces only if the first group can't.
TEST(FallsTest, SupplyNewPiecesAccordingToTheirGroups) {
  using enum TiledEditorId;
  const GroupMetaData green = Group("group1", 100, SolidColor4), blue = Group("group2", 0, SolidColor3),
                      balloons = Group("group1", 100, Balloon);
  const MapFieldEntry fewBalloons{.key = "CountOfBalloon", .value = "at most < 2"},
      noCondition{.key = "CountOfBalloon"};
  struct Case {
    const char* Name;
    std::vector<GroupMetaData> Groups;
    const char *First, *Second;  // the board after each tap
    int BalloonGoal = 9;
  };
  const Case cases[] = {
      {"a limited number per turn",
       {With(green, &GroupMetaData::GeneratePerTurn, 1), blue},
       "g b b",
       "g g b"},
      {"only into these columns",
       {With(green, &GroupMetaData::DropPosList, std::vector<int32_t>{0}), blue},
       "g b b",
       "g b b"},
      {"one each time more than two have exploded",
       {green, With(blue, &GroupMetaData::DropInterval, 2)},
       "b g g",
       "b g g"},
      {"only while there are few balloons on the board",
       {With(balloons, &GroupMetaData::Conditions, std::vector{noCondition, fewBalloons}), blue},
       "Balloon Balloon b",
       "Balloon Balloon b"},
      {"until there are enough for the goal", {balloons, blue}, "Balloon b b", "b b b", 1},
      {"rockets keep their direction", {Group("group1", 100, RocketVertical)}, "RV RV RV", "RV RV RV"},
      {"the first group if all weights are 0",
       {With(green, &GroupMetaData::Ratio, 0), blue},
       "g g g",
       "g g g"},
      {"an unknown piece is skipped", {Group("group1", 100, TiledEditorId(200)), green}, "g g g", "g g g"},
  };
  for (const Case& test : cases) {
    LevelMetaData record = BoardFixture::MakeLevel(
        {.Board = "r r r", .Goals = {{"duckgoal", 1}, {"balloongoal", test.BalloonGoal}}});
    record.GroupList = test.Groups;
    BoardFixture bench(record);
    bench.Tap(0, 0);
    bench.StepUntilSettled();
    EXPECT_EQ(bench.Board(), test.First) << test.Name;
    bench.Tap(2, 0);
    bench.StepUntilSettled();
    EXPECT_EQ(bench.Board(), test.Second) << test.Name;
  }
}

TEST(FallsTest, StartWithThePiecesAboveTheSeparator) {
  BoardFixture bench({.Board = "p - p\n"
                               "g b b\n"
                               "Seperator Seperator Seperator\n"
                               "r r r",
                      .Refill = "y"});
  for (const char* expected : {"g b b", "g y p"}) {
    bench.Tap(2, 0);
    bench.StepUntilSettled();
    EXPECT_EQ(bench.Board(), expected);
  }
}

}  // namespace
}  // namespace game
