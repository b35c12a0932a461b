// What a chest or a card gives.
#pragma once

#include <vector>

#include "data/inventory_item_type.h"

namespace game {

struct Reward {
  InventoryItemType Type = InventoryItemType::None;
  int Amount = 0;
  bool operator==(const Reward&) const = default;
};

// In the order in which they are shown.
using Rewards = std::vector<Reward>;

}  // namespace game
