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

// The two yellow cubes form a pair, so the board isn't shuffled.
TEST(StoneTest, CrumblesInRingsAroundTheBrokenCell) {
  BoardFixture bench(
      {.Board = "st st st - .\nst st st - y\nst st st - y\n- - - st .", .Goals = {{"stonegoal", 20}}});
  for (int hit = 0; hit < 4; ++hit) Hit(bench, 0, 1);
  EXPECT_EQ(bench.ItemAt(0, 1)->GetLayerCount(), 1);
  EXPECT_EQ(bench.Score(), 0);

  // One ring crumbles every 0.1 s.
  bench.Level().CurrentGrid->ExplodeCell(&bench.Cell(0, 1));
  std::string goals;
  for (int ring = 0; ring < 5; ++ring, bench.Step(6)) goals += bench.Goals() + "\n";
  EXPECT_EQ(goals, "Stone 19\nStone 17\nStone 14\nStone 12\nStone 11\n");
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Score(), 4500);
  EXPECT_EQ(Count(bench, ItemType::Stone), 1);  // pieces that touch only at a corner aren't joined
  EXPECT_EQ(bench.ActiveHolds(), "");
}

TEST(StoneTest, TheHammerEarnsMoreOnTheLastLayer) {
  BoardFixture bench({.Board = "st", .Goals = {{"stonegoal", 20}}});
  for (int hit = 0; hit < 5; ++hit) Hit(bench, 0, 0, ExplodeReason::Hammer);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Score(), 1000);
  EXPECT_EQ(bench.Board(), "-");
}

TEST(StoneTest, HasASingleEdgeAroundAllItsCells) {
  BoardFixture bench({.Board = "st -\nst st"});
  const auto look = [&](int x, int y, size_t quarter) {
    const engine::Sprite& sprite = *static_cast<AutotileItem&>(*bench.ItemAt(x, y)).Tiles[quarter];
    return !sprite.Enabled() ? std::string() : sprite.Picture.Name();
  };
  EXPECT_EQ(look(0, 1, 0), "items/stone_12");
  EXPECT_EQ(look(0, 0, 1), "items/stone_5");  // the inner corner, which covers a quarter of the cell above
  EXPECT_EQ(look(0, 1, 2), "");
  const engine::Sprite& tile = *static_cast<AutotileItem&>(*bench.ItemAt(0, 1)).Tiles[0];
  EXPECT_EQ(Sorting::Of(tile.Host()), GetItemSorting(1)) << "it must be in front of its cell";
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
  for (int hit = 0; hit < 5; ++hit) Hit(bench, 0, 0);
  Hit(bench, 1, 0);
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Board(), "- -");
  EXPECT_EQ(bench.Goals(), "Stone 8, Billboard 8");
}

}  // namespace
}  // namespace game
