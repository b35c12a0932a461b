// Picture and amount of a prize, for example in the ranking of an event.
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

// Shows a prize. Coins for the top ranks are shown as a pile, other prizes as a picture with the amount.
class RewardCell : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // `rank`: rank of the player who gets the prize, counted from 1; 0 if it doesn't matter.
  void Show(Reward reward, int rank = 0);

  std::vector<engine::Link<engine::Node>> CoinRewards;  // piles of coins for rank 1, 2 and so on
  engine::Link<RewardText> CoinRewardText;
  // Null if only coins can be won.
  engine::Link<engine::Node> InventoryItemContainer;
  engine::Link<engine::Sprite> InventoryItem, InventoryItemShadow;
  engine::Link<engine::Label> ItemAmount;

 private:
  void ShowPile(int rank, int amount);
};

}  // namespace game
