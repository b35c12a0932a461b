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

Rewards ParseStoredRewards(const std::string& text) {
  Rewards rewards;
  std::istringstream numbers(text);
  char colon;
  for (int type, amount; numbers >> type >> colon >> amount >> colon;)
    rewards.push_back({InventoryItemType(type), amount});
  return rewards;
}

}  // namespace game
