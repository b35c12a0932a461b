// The honey jar.
#pragma once

#include "items/transforming_item.h"

namespace game {

// It falls until the first hit: then it is a piece of honeycomb that sticks to its cell.
class HoneyItem : public TransformingItem {
 public:
  ItemType GetItemType() const override { return ItemType::Honey; }
  bool CanFall() const override { return !IsTransformed(); }
  bool CanCastShadow() const override { return true; }
  bool CanShadowDrop() const override { return true; }

 protected:
  void StartTranformationToNewLayer() override;
  // The honey runs over all that stands around.
  Sorting GetFrontSorting() const override { return InFrontOfAll(); }
};

}  // namespace game
