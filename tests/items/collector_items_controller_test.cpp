#include "items/collector_items_controller.h"

#include <gtest/gtest.h>

#include "engine/loop.h"
#include "items/collector_item.h"

namespace game {
namespace {

class TestCollector : public CollectorItem {
 public:
  void StartCollectingItem() override {}
  void OnItemCollectCompleted() override {}
  bool IsAvailable() const override { return Available; }
  CollectorItems& Collectors() const override { return CollectorItemsController::Instance()->GetWalls(); }
  ItemType GetItemType() const override { return ItemType::Blaster; }
  void ChangeSorting(Sorting) override {}
  Sorting GetSorting() const override { return {}; }
  bool Available = true;
};

struct CollectorItemsTest : testing::Test {
  TestCollector& Add(MatchType color, int order) {
    auto& collector = engine::Node::Make("Collector").Add<TestCollector>();
    collector.MatchType = color;
    collector.Order = order;
    Collectors.Register(collector);
    return collector;
  }
  engine::Loop Loop;
  CollectorItems Collectors;
};

TEST_F(CollectorItemsTest, GetCubesInTheirOrderUntilTheyAreFull) {
  TestCollector& second = Add(MatchType::Red, 2);
  TestCollector& first = Add(MatchType::Red, 1);
  EXPECT_FALSE(Collectors.CanBeCollected(MatchType::Blue));
  EXPECT_EQ(Collectors.GetActiveItem(MatchType::None), nullptr);
  EXPECT_EQ(Collectors.GetActiveItem(MatchType::Red), &first);
  first.Available = second.Available = false;
  EXPECT_EQ(Collectors.GetActiveItem(MatchType::Red), &second);
  EXPECT_EQ(Collectors.GetActiveItem(MatchType::Red), &second)
      << "the last collector must take all further cubes";
  Collectors.UnRegister(second);
  EXPECT_FALSE(Collectors.CanBeCollected(MatchType::Red));
}

TEST_F(CollectorItemsTest, FireInTheOrderInWhichTheyBecameFull) {
  EXPECT_EQ(Collectors.NextExplodeId(), -1);
  for (int id : {4, 2, 4}) Collectors.AddToQueue(id);
  EXPECT_EQ(Collectors.WaitingToLaunchCount(), 2);
  EXPECT_EQ(Collectors.NextExplodeId(), 4);
  Collectors.RemoveNextLaunchItem();
  EXPECT_EQ(Collectors.NextExplodeId(), 2);
  Collectors.RemoveNextLaunchItem();
  EXPECT_EQ(Collectors.NextExplodeId(), -1);
}

}  // namespace
}  // namespace game
