#include "map/map_coins_display.h"

#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "map/container_manager.h"
#include "map/map_manager.h"
#include "shell/object_pool.h"
#include "shell/slow_check_time.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {
const engine::Register<MapCoinsDisplay> registered{"MapCoinsDisplay"};
}

void MapCoinsDisplay::Describe(engine::Fields& fields) {
  fields("CoinText", CoinText);
  fields("Glow", Glow);
  fields("CoinTransform", CoinTransform);
  fields("CoinCollectParticle", CoinCollectParticle);
  fields.Action("OnAddCoinClick",
                [] { MapManager::Instance()->CurrentContainerManager->ShowPage(MapPage::Shop); });
  fields.Action("OnAddCoinClickForReturnCash",
                [] { DialogManager::Instance()->ShowDialog("BuyCoinInCashMapDialog"); });
}

void MapCoinsDisplay::OnStart() {
  ObjectPool::Current().CreatePool(*CoinCollectParticle, 5);
  Refresh();
}

void MapCoinsDisplay::OnFrame() {
  if (!SlowCheckTime::ShouldPass()) Refresh();
}

void MapCoinsDisplay::Refresh() {
  const int amount = Amount();
  if (amount == _shownAmount) return;
  _shownAmount = amount;
  CoinText->SetText(AmountText(amount));
}

int MapCoinsDisplay::Amount() const {
  const InventoryHelper& inventory = *InventoryHelper::Instance();
  return inventory.GetItemAmount(InventoryItemType::Coins) - inventory.DelayedCoins;
}

std::string MapCoinsDisplay::AmountText(int amount) const { return engine::Format("{0:n0}", amount); }

void MapCoinsDisplay::PlayHitAnimation() {
  _hitEffect.Play(*CoinTransform, Glow.Get(), *CoinCollectParticle);
}

}  // namespace game
