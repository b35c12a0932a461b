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
  const bool isPrize = reward.Type != InventoryItemType::None && reward.Amount > 0;
  const bool isItem = isPrize && reward.Type != InventoryItemType::Coins;
  const bool isPile = isPrize && !isItem && rank >= 1 && rank <= int(CoinRewards.size());
  for (int i = 0; i < int(CoinRewards.size()); ++i)
    CoinRewards[size_t(i)]->SetActive(isPile && i == rank - 1);
  CoinRewardText->Activate(isPile);
  if (isPile) CoinRewardText->SetRewardAmount(reward.Amount);
  if (!InventoryItemContainer) return;
  InventoryItemContainer->SetActive(isPrize && !isPile);
  InventoryItem->Picture = SharedImageLibrary::GetSpriteByInventoryType(reward.Type);
  InventoryItemShadow->Picture = InventoryItem->Picture;
  ItemAmount->SetText((isItem ? "x" : "") + std::to_string(reward.Amount));
}

}  // namespace game
