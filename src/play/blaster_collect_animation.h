// A cube on its way into a blaster or a wall.
#pragma once

#include "board/sorting.h"
#include "engine/component.h"
#include "engine/math.h"
#include "items/item_types.h"

namespace game {

class Cell;
class CollectorItem;

// What Item asks of the flight; the collectors bring it along. Comes from a pool.
class BlasterCollectAnimation : public engine::Component {
 public:
  // Sets off from a place of the world. `referenceCell` is the cell that the cube comes from; `isSpecialItem`
  // tells that it was on its way into a special item: such cubes leave one by one.
  virtual void StartAnimation(ItemType itemType, engine::Vec3 start, CollectorItem& master,
                              Cell* referenceCell, bool isSpecialItem, Sorting oldSorting) = 0;
};

}  // namespace game
