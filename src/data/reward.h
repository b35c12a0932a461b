// Rewards, for example from a chest or a card.
#pragma once

#include <string>
#include <vector>

namespace game {

enum class InventoryItemType : int;

struct Reward {
  InventoryItemType Type{};
  int Amount = 0;
  bool operator==(const Reward&) const = default;
};

// Rewards in display order.
using Rewards = std::vector<Reward>;

// Convert rewards to and from the format in which they are stored: type:amount:…
std::string AsText(const Rewards& rewards);
Rewards ParseStoredRewards(const std::string& text);

}  // namespace game
