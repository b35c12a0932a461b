#include "ui/reward_cell.h"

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
  fields("ShouldSeperate", ShouldSeperate);
  fields("InventoryItemContainer", InventoryItemContainer);
  fields("InventoryItem", InventoryItem);
  fields("InventoryItemShadow", InventoryItemShadow);
  fields("ItemAmount", ItemAmount);
}

void RewardCell::Show(int place, Reward reward) {
  const bool coins = place <= int(CoinRewards.size());
  for (int i = 0; i < int(CoinRewards.size()); ++i) CoinRewards[size_t(i)]->SetActive(i == place - 1);
  CoinRewardText->Activate(coins);
  if (coins) CoinRewardText->SetRewardAmount(reward.Amount, ShouldSeperate);
  if (!InventoryItemContainer) return;
  InventoryItemContainer->SetActive(!coins && reward.Type != InventoryItemType::None);
  InventoryItem->Picture = SharedImageLibrary::GetSpriteByInventoryType(reward.Type);
  InventoryItemShadow->Picture = InventoryItem->Picture;
  ItemAmount->Host().SetActive(reward.Type != InventoryItemType::Coins && reward.Amount > 0);
  ItemAmount->SetText("x" + std::to_string(reward.Amount));
}

}  // namespace game
