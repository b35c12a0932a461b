#include "store/bundle_shop_dialog.h"

#include "analytics/event_sender.h"
#include "analytics/statistics_manager.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/level_helper.h"
#include "data/preference_keys.h"
#include "engine/collider.h"
#include "engine/fields.h"
#include "engine/preferences.h"
#include "engine/sprite.h"
#include "shell/camera_helper.h"
#include "shell/config_service.h"
#include "shell/sorting_tools.h"
#include "store/bundle_content.h"
#include "store/buy_coins_dialog.h"
#include "store/purchased_goods.h"
#include "ui/dialog_library.h"
#include "ui/dialog_manager.h"
#include "ui/toast_manager.h"
#include "ui/vertical_scroll_controller.h"

namespace game {
namespace {

const engine::Register<BundleShopDialog> registered{"BundleShopDialog"};

constexpr float HeaderHeight = 1.88f;
constexpr int DialogLayerOffset = 300;

}  // namespace

void BundleShopDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("PurchaseFailDialog", PurchaseFailDialog);
  fields("PurchaseSuccesDialog", PurchaseSuccesDialog);
  fields("NoConnectionDialog", NoConnectionDialog);
  fields("CurrentBundleContent", CurrentBundleContent);
  fields("Dark", Dark);
  fields("Top", Top);
  fields("Header", Header);
  fields.Action("CloseDialog", [this] { CloseDialog(); });
  fields.Action("CloseAll", [this] { CloseAll(); });
}

void BundleShopDialog::OpenFor(int missing, std::string triggerReason) {
  if (!BundleContent::HasOfferFor(missing)) return ToastManager::ShowTerm("NotEnoughCoins");
  auto* shop = DialogManager::Instance()->ShowDialog<BundleShopDialog>("BuyCoinsBundleDialog");
  if (!shop) return;
  shop->DoNotDisplayUnder(missing);
  shop->_reason = std::move(triggerReason);
}

void BundleShopDialog::DialogCreated() {
  if (auto* library = DialogLibrary::Instance()) library->DarkenBackground();
  StatisticsManager::Notify(
      &IEventStatistics::OnOpenShop, "OpenShop",
      std::to_string(LevelHelper::Instance()->GetHighestLevelUserWon() + 1),
      std::to_string(engine::Preferences::Current().GetInt(PreferenceKeys::OPEN_GAME_DAYS)));
}

// Called when the shop opens, and when it returns after another dialog has closed. If the shop was showing
// the result of a purchase before, shows that result again.
void BundleShopDialog::PlayDialogInAnimation() {
  ShowImmediately();
  if (_activeDialog) ShowDialog(*_activeDialog);
}

void BundleShopDialog::DoNotDisplayUnder(int needed) { CurrentBundleContent->DontDisplayUnder(needed); }

// Returns the small dialogs in front of the offers.
std::array<engine::Link<SimpleDialog>, 3> BundleShopDialog::ResultDialogs() const {
  return {PurchaseFailDialog, PurchaseSuccesDialog, NoConnectionDialog};
}

void BundleShopDialog::OnStart() {
  EventSender::SendBuyCoinsDialogOpenEvent(
      InventoryHelper::Instance()->GetItemAmount(InventoryItemType::Coins), _reason);
  for (const auto& dialog : ResultDialogs()) {
    SortingTools::IncreaseSortingLayer(dialog->Host(), Host().Layer, DialogLayerOffset);
    dialog->DialogCreated();
  }
  const auto onCompleted = [this](const ShopOffer& offer, PurchaseResult result, HeldCoins) {
    AfterPurchaseCompleted(offer, result);
  };
  CurrentBundleContent->Init(_reason, {.OnOffline = [this] { ShowDialog(*NoConnectionDialog); },
                                       .OnStarted = [this] { DisableColliders(); },
                                       .OnCompleted = onCompleted});
  CurrentBundleContent->Prepare();
  CurrentBundleContent->ShowInitialEntries();
}

// All lengths are in the units of the dialog, which is scaled to fit the screen.
void BundleShopDialog::SetDialogBounds() {
  const float scale = Host().Scale().x;
  const engine::Vec2 size(CameraHelper->Width / scale, CameraHelper->Height / scale);
  const float notchHeight = ConfigService::GetScreenOffsetY() / scale;
  Dark->SetScale({size.x, size.y, 1});
  FitHeader(notchHeight);
  FitOffers(size, notchHeight);
  for (const auto& dialog : ResultDialogs()) {
    DialogManager::ScaleDialog(*dialog);
    dialog->Host().SetScale(dialog->Host().Scale().x / scale);
  }
}

// Puts the header below the notch, and extends its background up to the edge of the screen.
void BundleShopDialog::FitHeader(float notchHeight) {
  const float distanceFromEdge = Host().Scale().x * (notchHeight + HeaderHeight / 2);
  Top->SetWorldPosition({0, CameraHelper->Top.y - distanceFromEdge, Top->WorldPosition().z});
  Header->Size.y = HeaderHeight + notchHeight;
  Header->Host().SetPosition({0, notchHeight / 2, Header->Host().Position().z});
}

// Makes the list of offers fill the space below the header.
void BundleShopDialog::FitOffers(engine::Vec2 size, float notchHeight) {
  const bool mayOfferBeginnersBundle = HighestBoughtPackageOrder() == 0;
  const float middle = mayOfferBeginnersBundle ? -0.6f : -0.5f;
  CurrentBundleContent->Host().SetPosition({0, middle - notchHeight / 2, -10});
  VerticalScrollController& list = *CurrentBundleContent->ScrollController;
  list.ScrollArea->Size = {size.x, size.y - HeaderHeight - notchHeight};
  list.SetOffsets(0.5f, 0);
  list.FitToArea();
}

void BundleShopDialog::OnDialogClosed() {
  if (_onClosed) _onClosed(_bought ? InventoryItemType::Coins : InventoryItemType::None, _bundlePurchase);
}

void BundleShopDialog::Close() {
  if (_activeDialog)
    CloseDialog();
  else
    SimpleDialog::Close();
}

// --- Purchases ---

void BundleShopDialog::AfterPurchaseCompleted(const ShopOffer& offer, PurchaseResult result) {
  if (result == PurchaseResult::Unknown) return Unlock();
  const bool bought = result == PurchaseResult::Bought;
  _bought |= bought;
  _bundlePurchase |= bought && offer.IsBundle;
  ShowDialog(bought ? *PurchaseSuccesDialog : *PurchaseFailDialog);
}

void BundleShopDialog::ShowDialog(SimpleDialog& dialog) {
  CloseDialog();
  Lock();
  Dark->SetActive(true);
  _activeDialog = dialog;
  dialog.PlayDialogInAnimation();
}

void BundleShopDialog::CloseDialog() {
  if (!_activeDialog) return;
  Dark->SetActive(false);
  _activeDialog->PlayDialogOutFast();
  _activeDialog = nullptr;
  Unlock();
}

void BundleShopDialog::Lock() {
  DisableColliders();
  CurrentBundleContent->DisableColliders();
}

void BundleShopDialog::Unlock() {
  EnableColliders();
  CurrentBundleContent->EnableColliders();
}

void BundleShopDialog::CloseAll() {
  CloseDialog();
  Close();
}

}  // namespace game
