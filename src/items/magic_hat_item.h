// A magic hat with a rabbit inside.
#pragma once

#include "engine/routine.h"
#include "items/throwing_item.h"

namespace game {

// A magic hat that throws a carrot to the goal each time it is hit, until the goal is met. The hat itself
// never disappears.
class MagicHatItem : public ThrowingItem {
 public:
  ItemType GetItemType() const override { return ItemType::MagicHat; }
  bool CanBeTapped() const override { return false; }
  void OnCellChanged() override;
  void ChangeSorting(Sorting sorting) override;

 protected:
  ItemType GetThrownType() const override { return ItemType::Carrot; }
  void Throw() override { StartRoutine(ThrowCarrot()); }

 private:
  engine::Routine ThrowCarrot();
  // Returns the hat in the neighbouring cell, or null.
  MagicHatItem* NextHat(Direction side) const;
};

}  // namespace game
