// Stones and billboards, which can extend over many cells.
#include <gtest/gtest.h>

#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "engine/sprite.h"
#include "items/autotile_item.h"
#include "support/board_fixture.h"

namespace game {
namespace {

int Count(const BoardFixture& bench, ItemType type) {
  int count = 0;
  for (const Cell* cell : bench.Level().CurrentGrid->WalkOnExistings())
    count += cell->HasItem() && cell->CurrentItem()->GetItemType() == type;
  return count;
}

void Hit(BoardFixture& bench, int x, int y, ExplodeReason reason = ExplodeReason::None) {
  bench.ItemAt(x, y)->ToBeExplodedBy = reason;
  bench.Level().CurrentGrid->ExplodeCell(&bench.Cell(x, y));
  bench.Step();
}

constexpr int StoneLayers = 5;

// The two yellow cubes form a pair, so the board isn't shuffled.
TEST(StoneTest, CrumblesInRingsAroundTheBrokenCell) {
  BoardFixture bench({.Board = "st st st - .\n"
                               "st st st - y\n"
                               "st st st - y\n"
                               "- - - st .",
                      .Goals = {{"stonegoal", 20}}});
  for (int hit = 1; hit < StoneLayers; ++hit) Hit(bench, 0, 1);
  EXPECT_EQ(bench.ItemAt(0, 1)->GetLayerCount(), 1);
  EXPECT_EQ(bench.Score(), 0);

  // One ring crumbles every 0.1 s.
  bench.Level().CurrentGrid->ExplodeCell(&bench.Cell(0, 1));
  std::string goals;
  for (int ring = 0; ring < 5; ++ring, bench.Step(6)) goals += bench.Goals() + "\n";
  EXPECT_EQ(goals, "Stone 19\nStone 17\nStone 14\nStone 12\nStone 11\n");
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Score(), 9 * 500);
  EXPECT_EQ(Count(bench, ItemType::Stone), 1) << "pieces that touch only at a corner aren't joined";
  EXPECT_EQ(bench.ActiveHolds(), "");
}

TEST(StoneTest, TheHammerEarnsMoreOnTheLastLayer) {
  for (const auto& [reason, score] : {std::pair(ExplodeReason::None, 500), {ExplodeReason::Hammer, 1000}}) {
    BoardFixture bench({.Board = "st", .Goals = {{"stonegoal", 20}}});
    for (int hit = 0; hit < StoneLayers; ++hit) Hit(bench, 0, 0, reason);
    bench.StepUntilSettled();
    EXPECT_EQ(bench.Score(), score);
    EXPECT_EQ(bench.Board(), "-");
  }
}

TEST(StoneTest, HasASingleEdgeAroundAllItsCells) {
  BoardFixture bench({.Board = "st -\nst st"});
  enum Quarter { UpperLeft, UpperRight, LowerRight };
  const auto tile = [&](int x, int y, Quarter quarter) -> const engine::Sprite& {
    return *static_cast<AutotileItem&>(*bench.ItemAt(x, y)).Tiles[quarter];
  };
  const std::string outerCorner = "items/stone_12", innerCorner = "items/stone_5";
  EXPECT_EQ(tile(0, 1, UpperLeft).Picture.Name(), outerCorner);
  EXPECT_EQ(tile(0, 0, UpperRight).Picture.Name(), innerCorner);
  EXPECT_FALSE(tile(0, 1, LowerRight).Enabled()) << "the inner corner covers this quarter";
  EXPECT_EQ(Sorting::Of(tile(0, 1, UpperLeft).Host()), GetItemSorting(1))
      << "it must be in front of its cell";
}

TEST(BillboardTest, DisappearsWhenAllItsLightsAreOff) {
  BoardFixture bench({.Board = "y bb b . g\ny bb bb . g\ng r r . g", .Goals = {{"billboardgoal", 20}}});
  bench.Tap(0, 2);  // two cubes, each next to one light
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Goals(), "Billboard 18");
  EXPECT_EQ(bench.Score(), 2 * 10 + 2 * 500);
  Hit(bench, 1, 1);
  Hit(bench, 1, 1, ExplodeReason::Hammer);
  EXPECT_EQ(bench.Score(), 2 * 10 + 2 * 500) << "a light that is off must not earn points";
  EXPECT_EQ(Count(bench, ItemType::Billboard), 3);
  bench.Tap(1, 0);
  EXPECT_EQ(bench.Goals(), "Billboard 17");
  EXPECT_EQ(Count(bench, ItemType::Billboard), 0);
  EXPECT_EQ(bench.Score(), 2 * 10 + 2 * 500 + 2 * 10 + 500);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.ActiveHolds(), "");
}

TEST(StonesAndLightsTest, APieceThatWasNeverLinkedIsItsOwnMaster) {
  BoardFixture bench({.Board = "- -", .Goals = {{"stonegoal", 9}, {"billboardgoal", 9}}});
  LevelBuilder& builder = *bench.Level().CurrentLevelBuilder;
  builder.CreateItemAtCell(ItemType::Stone, bench.Cell(0, 0));
  builder.CreateItemAtCell(ItemType::Billboard, bench.Cell(1, 0));
  for (int hit = 0; hit < StoneLayers; ++hit) Hit(bench, 0, 0);
  Hit(bench, 1, 0);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Board(), "- -");
  EXPECT_EQ(bench.Goals(), "Stone 8, Billboard 8");
}

}  // namespace
}  // namespace game
