#include "items/item.h"

#include <gtest/gtest.h>

#include "board/cell.h"
#include "board/level.h"
#include "board/tessary_grid.h"
#include "engine/loop.h"

namespace game {
namespace {

class TestItem : public Item {
 public:
  ItemType GetItemType() const override { return ItemType::Crate; }
  void ChangeSorting(Sorting sorting) override { Shown = sorting; }
  Sorting GetSorting() const override { return Shown; }
  Sorting Shown;
};

// An empty board of two columns and two rows.
struct ItemTest : testing::Test {
  ItemTest() : Grid(engine::Node::Make("Level").Add<Level>(), MakeCells(), 2, 2) {}
  static std::vector<Cell*> MakeCells() {
    std::vector<Cell*> cells;
    for (int i = 0; i < 4; ++i) {
      auto& cell = engine::Node::Make("Cell").Add<Cell>();
      cell.X = i / 2;
      cell.Y = i % 2;
      cell.Exists = i != 3;
      cells.push_back(&cell);
    }
    return cells;
  }
  TestItem& Make() { return engine::Node::Make("Piece").Add<TestItem>(); }

  engine::Loop Loop;
  TessaryGrid Grid;
};

TEST_F(ItemTest, AlwaysRefersToTheCellThatHoldsIt) {
  Cell &lower = *Grid.At(0, 0), &upper = *Grid.At(0, 1);
  TestItem &item = Make(), &other = Make();
  upper.SetCurrentItem(&item);
  EXPECT_EQ(item.CurrentCell(), &upper);
  EXPECT_EQ(item.Shown, GetItemSorting(1));

  item.SetCurrentCell(&lower);
  EXPECT_FALSE(upper.HasItem());
  EXPECT_EQ(lower.CurrentItem(), &item);

  lower.SetCurrentItem(&other);
  EXPECT_EQ(item.CurrentCell(), nullptr);
  other.SetCurrentCell(nullptr);
  EXPECT_FALSE(lower.HasItem());
}

TEST_F(ItemTest, TakesOneHitPerFrameUnlessMoreAreForced) {
  TestItem& item = Make();
  Loop.Step();
  EXPECT_TRUE(item.TryExplode(false));
  EXPECT_FALSE(item.TryExplode(false));
  EXPECT_TRUE(item.TryExplode(true));
  Loop.Step();
  EXPECT_TRUE(item.TryExplode(false));
}

TEST_F(ItemTest, ACellKnowsItsExistingNeigboursAndTheirSides) {
  Cell& corner = *Grid.At(0, 0);
  EXPECT_EQ(corner.GetCachedNeigbours(true).size(), 2u) << "a hole isn't a neighbour";
  EXPECT_EQ(corner.GetCachedNeigbours(false)[0], Grid.At(0, 1));
  EXPECT_EQ(corner.GetDirectionTo(Grid.At(1, 1)), Direction::LeftDown);
  EXPECT_EQ(corner.GetDirectionTo(&corner), Direction::None);
  EXPECT_EQ(corner.ToString(), "[Cell: X=0, Y=0]");
}

TEST_F(ItemTest, ACellThatWasReservedTwiceOpensWhenThePieceLands) {
  Cell& cell = *Grid.At(0, 0);
  cell.ReserveForItem(ItemType::None);
  cell.ReserveForItem(ItemType::Balloon);
  EXPECT_FALSE(cell.CanItemsFallInside());
  cell.ApplyReservedItem();
  EXPECT_TRUE(cell.CanItemsFallInside());
  EXPECT_FALSE(cell.ReservedForGeneratorItem());
}

}  // namespace
}  // namespace game
