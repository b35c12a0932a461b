#include "data/reward.h"

#include <sstream>

#include "data/inventory_item_type.h"

namespace game {

std::string AsText(const Rewards& rewards) {
  std::string text;
  for (const auto& [type, amount] : rewards)
    text += std::to_string(engine::Index(type)) + ":" + std::to_string(amount) + ":";
  return text;
}

// `text`: the result of AsText. In this format, a colon follows every number, even the last one.
Rewards ParseStoredRewards(const std::string& text) {
  Rewards rewards;
  std::istringstream stream(text);
  int type, amount;
  char colon;
  while (stream >> type >> colon >> amount >> colon) rewards.push_back({InventoryItemType(type), amount});
  return rewards;
}

}  // namespace game
