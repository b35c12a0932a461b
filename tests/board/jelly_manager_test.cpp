// When jelly grows, and where to.
#include "board/jelly_manager.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "items/jelly_item.h"
#include "support/board_bench.h"

namespace game {
namespace {

// Takes the place of what stands in a cell, and of its neighbours.
class TestJelly : public JellyItem {
 public:
  static void Put(Cell& cell) {
    if (cell.HasItem()) cell.CurrentItem()->RemoveSelf();
    auto& jelly = engine::Node::Make("Jelly", &LevelBuilder::Instance()->ItemContainer()).Add<TestJelly>();
    jelly.OnItemCreated(*LevelBuilder::ActiveLevel());
    cell.SetCurrentItem(&jelly);
  }
  void PlayJellySpread(Cell& target) override { Put(target); }
  void OnItemCreated(Level& level) override {
    CurrentLevel = level;  // there are no resources of the kind yet
    level.JellyItemManager->Add(*this);
  }
  void OnBeforeRemove() override {
    CurrentLevel->JellyItemManager->Remove(*this);
    JellyItem::OnBeforeRemove();
  }
  bool TryExplode(bool forceSameFrame) override {
    if (!JellyItem::TryExplode(forceSameFrame)) return false;
    CurrentLevel->JellyItemManager->InformJellyExplode();
    return true;
  }
  ItemType GetItemType() const override { return ItemType::Jelly; }
  bool CanFall() const override { return false; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType) const override { return true; }
  void ChangeSorting(Sorting) override {}
  Sorting GetSorting() const override { return {}; }
};

// The jelly stands where the board says "-", and the cell at (0, 0) is tapped.
TEST(JellyManager, OneGrowsInEachMoveThatDestroysNone) {
  struct Case {
    const char* Name;
    const char* Board;
    int Moves;
    int Left;  // jellies after the move
  };
  const Case cases[] = {
      {"after a group", "b y b -\nr r g b", 9, 2},
      {"not when it was hit", "b y b b\nr r - b", 9, 0},
      {"not when a rocket hit it", "g b b y\nRH r g -", 9, 0},
      {"once after a rocket that set off a bomb", "g g b y b -\nRH r BO b r g", 9, 2},
      {"after a rocket in another row", "g - b b\nRH r g r", 9, 2},
      {"after two rockets", "g - g y\ng b b y\nRH RH g b", 9, 2},
      {"not with the last move", "b y b -\nr r g b", 1, 1},
      {"nowhere to go", "y y . -\nr r y .", 9, 1},
      {"not into obstacles and special items", "b b y BO\nr r MetalCrate -", 9, 1},
  };
  for (const Case& test : cases) {
    BoardBench bench(
        {.Board = test.Board, .Moves = test.Moves, .Goals = {{"jellygoal", 0}, {"duckgoal", 1}}});
    for (int x = 0; x < bench.Level().CurrentGrid->Width; ++x)
      for (int y = 0; y < bench.Level().CurrentGrid->Height; ++y)
        if (BoardBench::CodeOf(bench.Cell(x, y)) == "-") TestJelly::Put(bench.Cell(x, y));
    EXPECT_EQ(bench.Goals(), "Duck 1, Jelly 1");
    bench.Tap(0, 0);
    bench.StepUntilCalm();
    const std::string board = bench.Board();
    EXPECT_EQ(std::ranges::count(board, 'J'), test.Left) << test.Name << "\n" << board;
    EXPECT_EQ(bench.Goals(), "Duck 1, Jelly " + std::to_string(test.Left)) << test.Name;
  }
}

}  // namespace
}  // namespace game
