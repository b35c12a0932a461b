#include "analytics/json_level_end_data.h"

#include "data/inventory_helper.h"
#include "data/life_status_helper.h"

namespace game {

void JsonInventory::FillInventoryData() {
  const InventoryHelper& owned = *InventoryHelper::Instance();
  HC = owned.GetItemAmount(InventoryItemType::Coins);
  number_of_lives = LifeStatusHelper::Instance()->CurrentLifeData().LivesCount;
  unlimited_lives_min = LifeStatusHelper::Instance()->GetUnlimitedLifeTime() / 60;
  rocket = owned.GetItemAmount(InventoryItemType::Rocket);
  bomb = owned.GetItemAmount(InventoryItemType::Bomb);
  discoball = owned.GetItemAmount(InventoryItemType::DiscoBall);
  hammer = owned.GetItemAmount(InventoryItemType::Hammer);
  boxingglove = owned.GetItemAmount(InventoryItemType::BoxingGlove);
  anvil = owned.GetItemAmount(InventoryItemType::Anvil);
  dice = owned.GetItemAmount(InventoryItemType::Dice);
}

}  // namespace game
