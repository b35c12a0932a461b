#include "dialogs/out_of_lives_dialog.h"

#include "analytics/event_sender.h"
#include "analytics/statistics_manager.h"
#include "data/database_manager.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/level_helper.h"
#include "data/life_status_helper.h"
#include "data/transaction.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "map/map_manager.h"
#include "shell/constants.h"
#include "shell/date_time_extensions.h"
#include "store/bundle_shop_dialog.h"
#include "store/buy_coins_dialog.h"
#include "store/sales_data.h"
#include "ui/audio_manager.h"
#include "ui/dialog_manager.h"
#include "ui/tessary_scene_manager.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

const engine::Register<OutOfLivesDialog> registered{"OutOfLivesDialog"};

constexpr const char* SmallColon = "<size=90%>:</size>";

}  // namespace

void OutOfLivesDialog::CreateAndShowOutOfLivesDialog(const char* refillStatus) {
  const bool inLevel = TessarySceneManager::CurrentScene == Scenes::GamePlay;
  auto* dialog = DialogManager::Instance()->ShowDialog<OutOfLivesDialog>(inLevel ? "NoLivesLeftGamePlayDialog"
                                                                                 : "NoLivesLeftMapDialog");
  if (dialog) dialog->_refillStatus = refillStatus;
}

void OutOfLivesDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("LifeCountText", LifeCountText);
  fields("TimeLeftText", TimeLeftText);
  fields("TitleText", TitleText);
  fields("CostText", CostText);
  fields.Action("Refill", [this] { Refill(); });
  fields.Action("AskFriends", [this] { AskFriends(); });
}

void OutOfLivesDialog::DialogCreated() {
  SimpleDialog::DialogCreated();
  _cost = SalesData::Life->CostInCoins;
  CostText->SetText(std::to_string(_cost));
}

void OutOfLivesDialog::OnEnabled() { StartRoutine(ShowLives()); }

// Updates the texts every second until the player has all lives.
engine::Routine OutOfLivesDialog::ShowLives() {
  LifeData lives = LifeStatusHelper::Instance()->CurrentLifeData();
  ShowLifeCount(lives.LivesCount);
  while (lives.LivesCount < LifeStatusHelper::Instance()->MaximumLifes()) {
    TimeLeftText->SetText(DateTimeExtensions::FormatTimeLeft(lives.TimeLeft, SmallColon));
    co_await engine::Seconds(Constants::OneSecond);
    lives = LifeStatusHelper::Instance()->CurrentLifeData();
    ShowLifeCount(lives.LivesCount);
  }
  TimeLeftText->SetTerm("Full");
}

void OutOfLivesDialog::ShowLifeCount(int count) {
  LifeCountText->SetText(std::to_string(std::max(count, 0)));
  if (count > 0) TitleText->SetTerm("MoreLives");
}

void OutOfLivesDialog::Refill() {
  LifeStatusHelper& lives = *LifeStatusHelper::Instance();
  if (lives.CurrentLifeData().LivesCount >= lives.MaximumLifes()) return ToastManager::ShowTerm("LifesFull");
  const int coinsBefore = InventoryHelper::Instance()->GetItemAmount(InventoryItemType::Coins);
  const bool paid = TryPurchase();
  if (paid) {
    AudioManager::Play(AudioTag::UiLifeFill, PlayMode::Frame);
    StatisticsManager::Notify(&IEventStatistics::OnBuyLives, "BuyLives",
                              std::to_string(LevelHelper::Instance()->GetHighestLevelUserWon() + 1),
                              std::to_string(coinsBefore - _cost));
    Close();
  } else if (TessarySceneManager::CurrentScene != Scenes::MapForCash) {
    BundleShopDialog::OpenFor(_cost - coinsBefore,
                              BuyCoinsDialog::InventoryItemTypeToTriggerReason(InventoryItemType::Life));
  }
  EventSender::SendSpendingData("Life", coinsBefore, _cost, paid, _refillStatus);
}

bool OutOfLivesDialog::TryPurchase() {
  Transaction transaction(*DatabaseManager::Instance());
  if (!InventoryHelper::Instance()->SpendItemIfPossible(InventoryItemType::Coins, _cost, true)) return false;
  LifeStatusHelper::Instance()->Refill();
  transaction.Commit();
  return true;
}

void OutOfLivesDialog::AskFriends() {
  if (const MapManager* map = MapManager::Instance()) map->CurrentContainerManager->ShowPage(MapPage::Lives);
  DialogManager::Instance()->CloseAll();  // last, because the map may then open a dialog of its own
}

}  // namespace game
