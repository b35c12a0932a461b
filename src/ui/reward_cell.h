// A prize, as lists and results of events show it.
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

// A pile of coins for each of the first places, else a picture with its number, or nothing.
class RewardCell : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // For the player in that place, from 1; 0 when places don't matter.
  void Show(Reward reward, int place = 0);

  std::vector<engine::Link<engine::Node>> CoinRewards;  // one pile for each of the first places
  engine::Link<RewardText> CoinRewardText;
  // None where nothing else can be won.
  engine::Link<engine::Node> InventoryItemContainer;
  engine::Link<engine::Sprite> InventoryItem, InventoryItemShadow;
  engine::Link<engine::Label> ItemAmount;
};

}  // namespace game
