// What a place in a tournament earns.
#pragma once

#include <vector>

#include "data/reward.h"
#include "engine/component.h"
#include "engine/object.h"

namespace engine {
class Label;
class Node;
class Sprite;
}  // namespace engine

namespace game {

class RewardText;

// Piles of coins for the first places, an item for the others, or nothing.
class RewardCell : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Places count from 1.
  void Show(int place, Reward reward);

  std::vector<engine::Link<engine::Node>> CoinRewards;  // one pile for each place that earns coins
  engine::Link<RewardText> CoinRewardText;
  bool ShouldSeperate = false;  // large numbers of coins stand in groups
  // None where no other place earns anything.
  engine::Link<engine::Node> InventoryItemContainer;
  engine::Link<engine::Sprite> InventoryItem, InventoryItemShadow;
  engine::Link<engine::Label> ItemAmount;
};

}  // namespace game
