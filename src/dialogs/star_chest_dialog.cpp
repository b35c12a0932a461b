#include "dialogs/star_chest_dialog.h"

#include "analytics/event_sender.h"
#include "data/chest_helper.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "play/map_tutorial.h"

namespace game {
namespace {
const engine::Register<StarChestDialog> registered{"StarChestDialog"};
}

Rewards StarChestDialog::PrepareRewards() const { return ChestHelper::Instance()->GetStarChestRewards(); }

void StarChestDialog::ExecuteOpenChest(const Rewards& rewards) {
  InventoryHelper& inventory = *InventoryHelper::Instance();
  const int stars = inventory.GetItemAmount(InventoryItemType::Stars) % ChestHelper::StarChestCollectCount;
  inventory.SetItemAmount(InventoryItemType::Stars, stars, true, true);
  EventSender::SendStarChestEvent(rewards);
  MapTutorial::CompleteStarChestOpenTutorial();
}

}  // namespace game
