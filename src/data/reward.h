// What a chest or a card gives.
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

// In the order in which they are shown.
using Rewards = std::vector<Reward>;

// As they are stored: type:amount:…
std::string AsText(const Rewards& rewards);
Rewards ReadRewards(const std::string& text);

}  // namespace game
