// A honey jar that turns into a honeycomb when hit.
#pragma once

#include "items/transforming_item.h"

namespace game {

// A jar of honey. The first hit turns it into a honeycomb, which sticks to its cell instead of falling.
class HoneyItem : public TransformingItem {
 public:
  ItemType GetItemType() const override { return ItemType::Honey; }
  bool CanFall() const override { return !IsTransformed(); }
  bool CanCastShadow() const override { return true; }
  bool CanShadowDrop() const override { return true; }

 protected:
  void StartTranformationToNewLayer() override;
  // Draws the honey in front of nearly all other pieces, because it runs over them.
  Sorting GetFrontSorting() const override { return GetTopmostSorting(); }
};

}  // namespace game
