#include "ui/reward_cell.h"

#include "data/inventory_item_type.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "ui/reward_text.h"
#include "ui/shared_image_library.h"

namespace game {
namespace {
const engine::Register<RewardCell> registered{"RewardCell"};
}

void RewardCell::Describe(engine::Fields& fields) {
  fields("CoinRewards", CoinRewards);
  fields("CoinRewardText", CoinRewardText);
  fields("InventoryItemContainer", InventoryItemContainer);
  fields("InventoryItem", InventoryItem);
  fields("InventoryItemShadow", InventoryItemShadow);
  fields("ItemAmount", ItemAmount);
}

void RewardCell::Show(Reward reward, int rank) {
  const bool hasPrize = reward.Type != InventoryItemType::None && reward.Amount > 0;
  const bool isCoins = reward.Type == InventoryItemType::Coins;
  const bool isTopRank = rank >= 1 && rank <= int(CoinRewards.size());
  const bool showsPile = hasPrize && isCoins && isTopRank;
  ShowPile(showsPile ? rank : 0, reward.Amount);
  if (!InventoryItemContainer) return;
  InventoryItemContainer->SetActive(hasPrize && !showsPile);
  InventoryItem->Picture = SharedImageLibrary::GetSpriteByInventoryType(reward.Type);
  InventoryItemShadow->Picture = InventoryItem->Picture;
  ItemAmount->SetText((isCoins ? "" : "x") + std::to_string(reward.Amount));
}

// Shows the pile of coins for this rank, or none if `rank` is 0.
void RewardCell::ShowPile(int rank, int amount) {
  for (int i = 0; i < int(CoinRewards.size()); ++i) CoinRewards[size_t(i)]->SetActive(i == rank - 1);
  CoinRewardText->Activate(rank > 0);
  if (rank > 0) CoinRewardText->SetRewardAmount(amount);
}

}  // namespace game
