// The magic hat with a rabbit in it.
#pragma once

#include "engine/routine.h"
#include "items/throwing_item.h"

namespace game {

// Each hit throws a carrot to its goal, as long as that is open. The hat itself stays for good.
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
  // The hat in the next cell, or none.
  MagicHatItem* NextHat(Direction side) const;
};

}  // namespace game
