#include "dialogs/buy_resources_dialog.h"

#include <utility>

#include "analytics/event_sender.h"
#include "analytics/statistics_manager.h"
#include "cash/cash_comfig_help.h"
#include "data/booster_catalogue.h"
#include "data/database_manager.h"
#include "data/inventory_helper.h"
#include "data/level_helper.h"
#include "data/life_status_helper.h"
#include "data/transaction.h"
#include "dialogs/out_of_lives_dialog.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "engine/touch.h"
#include "play/booster_manager.h"
#include "store/bundle_shop_dialog.h"
#include "store/buy_coins_dialog.h"
#include "store/sales_data.h"
#include "ui/audio_manager.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

const engine::Register<BuyResourcesDialog> registered{"BuyResourcesDialog"};

int Coins() { return InventoryHelper::Instance()->GetItemAmount(InventoryItemType::Coins); }

// Offers a booster that the player wants to use in a level. After the purchase, the booster is selected.
void CreateNotEnoughResourcesDialog(BoosterManager& boosters, InventoryItemType type) {
  BuyResourcesDialog::Show(type, [boosters = engine::Ref(boosters)](InventoryItemType bought) {
    if (!boosters) return;
    boosters->UpdateBoosterCounts();
    if (bought == InventoryItemType::None) return;
    boosters->ItemClicked(bought);
    if (bought == InventoryItemType::Dice) return;  // they need no aim
    // The buy button was in front of the board. If an impatient player taps it again within 0.8 s, that must
    // not use up the new booster.
    engine::Input::Instance().ClaimNextTaps(48);
  });
}
const auto subscription = BoosterManager::OfferRequested.Subscribe(CreateNotEnoughResourcesDialog);

}  // namespace

void BuyResourcesDialog::Show(InventoryItemType booster, ClosedCallback onClosed) {
  auto* dialogs = DialogManager::Instance();
  auto* dialog = dialogs ? dialogs->ShowDialog<BuyResourcesDialog>("BuyResourcesDialog") : nullptr;
  if (dialog) dialog->SetResourceItem(booster, SalesData::GetBoosterPackage(booster), std::move(onClosed));
}

void BuyResourcesDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("InventoryItemImage", InventoryItemImage);
  fields("TitleText", TitleText);
  fields("ContentText", ContentText);
  fields("BuyCountText", BuyCountText);
  fields("CostText", CostText);
  fields("ButtonText", ButtonText);
  fields("MaxLifeText", MaxLifeText);
  fields.Action("AddResources", [this] { AddResources(); });
}

void BuyResourcesDialog::SetResourceItem(InventoryItemType itemType, Package package,
                                         ClosedCallback onClosed) {
  _itemType = itemType;
  _package = package;
  _onClosed = std::move(onClosed);
  CostText->SetText(std::to_string(package.CostInCoins));
  BuyCountText->SetText("x" + std::to_string(package.Count));
  if (itemType == InventoryItemType::Life) return OfferLives();
  const BoosterKind* booster = FindBooster(itemType);
  if (!booster) return TitleText->SetText(std::string(Name(itemType)));  // never happens at present
  TitleText->SetTerm(booster->Name);
  ContentText->SetTerm(booster->Benefit);
  InventoryItemImage->Picture = engine::Picture(booster->Picture);
}

void BuyResourcesDialog::OfferLives() {
  TitleText->SetTerm("RefillLives");
  InventoryItemImage->Picture = engine::Picture("ui/heart");
  ContentText->SetEnabled(false);
  BuyCountText->SetEnabled(false);
  MaxLifeText->SetEnabled(true);
  MaxLifeText->SetText(std::to_string(LifeStatusHelper::Instance()->MaximumLifes()));
  ButtonText->SetTerm("Refill");
}

// Buys the package with coins. If the player has too few, opens the shop for coins.
void BuyResourcesDialog::AddResources() {
  if (_itemsAdded) return;  // a second tap while the dialog is closing
  const int coinsBefore = Coins(), cost = _package.CostInCoins;
  _itemsAdded = TryPurchase();
  if (!_itemsAdded && CashComfigHelp::IsCash) {
    DialogManager::Instance()->ShowDialog("BuyCoinInCashMapDialog");
    return;
  }
  if (_itemsAdded)
    Close();
  else
    BundleShopDialog::OpenFor(cost - coinsBefore,
                              BuyCoinsDialog::InventoryItemTypeToTriggerReason(_itemType));
  EventSender::SendSpendingData(std::string(Name(_itemType)), coinsBefore, cost, _itemsAdded,
                                OutOfLivesDialog::RefillStatus());
}

bool BuyResourcesDialog::TryPurchase() {
  Transaction transaction(*DatabaseManager::Instance());
  if (!InventoryHelper::Instance()->SpendItemIfPossible(InventoryItemType::Coins, _package.CostInCoins, true))
    return false;
  ApplySelectedPackage();
  transaction.Commit();
  return true;
}

void BuyResourcesDialog::ApplySelectedPackage() {
  const std::string level = std::to_string(LevelHelper::Instance()->GetHighestLevelUserWon() + 1);
  if (_itemType == InventoryItemType::Life) {
    AudioManager::Play(AudioTag::UiLifeFill, PlayMode::Frame);
    LifeStatusHelper::Instance()->Refill();
    StatisticsManager::Notify(&IEventStatistics::OnBuyLives, "BuyLives", level, std::to_string(Coins()));
  } else {
    AudioManager::Play(AudioTag::UiBuyBooster, PlayMode::Frame);
    InventoryHelper::Instance()->AddItemAmount(_itemType, _package.Count, true);
  }
  StatisticsManager::Notify(&IEventStatistics::OnBuyTool, "BuyTool", level, std::string(Name(_itemType)),
                            std::to_string(_package.Count), std::to_string(Coins()));
}

void BuyResourcesDialog::OnDialogClosed() {
  SimpleDialog::OnDialogClosed();
  if (_onClosed) _onClosed(_itemsAdded ? _itemType : InventoryItemType::None);
}

}  // namespace game
