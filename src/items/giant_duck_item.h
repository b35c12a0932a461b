// A giant duck that covers two by two cells.
#pragma once

#include "items/duck_item.h"
#include "items/two_by_two.h"

namespace game {

// A duck that falls only if the next cell below is free in both columns. It is rescued when it reaches the
// lowest cell of either column.
class GiantDuckItem : public TwoByTwo<DuckItem> {
 public:
  void OnItemCreated(Level& level) override;
  void Configure(const ItemDescription& description) override {}
  void OnCellChanged() override;
  void OnFallEnded() override;
  ItemType GetItemType() const override { return ItemType::GiantDuck; }
  int GetScore() const override { return 10000; }
  bool CanFall() const override;
  void ExplodeByBlasterItem() override {}
  CollectAnimation* GetCollectItem() override;

 protected:
  bool CanBeRescued() const override;
  float NextRescueDelay() const override { return 0.51f; }
  engine::Vec3 RescueEffectOffset() const override { return {0.5f, 0.4f, 0}; }
  int LandingSortingOffset() const override { return 500; }
};

}  // namespace game
