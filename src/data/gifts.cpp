#include "data/gifts.h"

#include "data/database_manager.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/life_status_helper.h"
#include "data/transaction.h"

namespace game {

HeldCoins Gifts::Claim(const Rewards& rewards, bool syncNow) {
  InventoryHelper& inventory = *InventoryHelper::Instance();
  const int coinsBefore = inventory.GetItemAmount(InventoryItemType::Coins);
  Transaction changes(*DatabaseManager::Instance());
  for (const auto& [type, amount] : rewards) {
    if (type == InventoryItemType::None) continue;
    if (type == InventoryItemType::Life)
      LifeStatusHelper::Instance()->Refill();
    else if (type == InventoryItemType::UnlimitedLife)
      LifeStatusHelper::Instance()->AddUnlimitedLife(amount);
    else
      inventory.AddItemAmount(type, amount, syncNow);
  }
  changes.Commit();
  return HeldCoins(inventory.GetItemAmount(InventoryItemType::Coins) - coinsBefore);
}

}  // namespace game
