// What boosters are called, and how they look where one reads about them.
#pragma once

#include "data/inventory_item_type.h"

namespace game {

// Keys of texts.
struct BoosterWords {
  InventoryItemType Type;
  const char* Name;
  const char* Offer;        // why one would want it
  const char* Explanation;  // how it is used in a level; none for what is chosen before
  const char* Picture;
};

// None for what is no booster.
const BoosterWords* FindBoosterWords(InventoryItemType type);

}  // namespace game
