// What a chest or a card gives.
#pragma once

#include <vector>

namespace game {

enum class InventoryItemType : int;

struct Reward {
  InventoryItemType Type{};
  int Amount = 0;
  bool operator==(const Reward&) const = default;
};

// In the order in which they are shown.
using Rewards = std::vector<Reward>;

}  // namespace game
