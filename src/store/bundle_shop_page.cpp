#include "store/bundle_shop_page.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "data/held_coins.h"
#include "data/inventory_item_type.h"
#include "dialogs/purchase_success_dialog.h"
#include "engine/collider.h"
#include "engine/fields.h"
#include "map/container_manager.h"
#include "map/map_manager.h"
#include "map/map_page_sizer.h"
#include "map/map_ui_animation_controller.h"
#include "shell/camera_helper.h"
#include "store/bundle_content.h"
#include "store/buy_coins_dialog.h"
#include "store/tessary_billing_helper.h"
#include "ui/default_dialog.h"
#include "ui/dialog_library.h"
#include "ui/dialog_manager.h"
#include "ui/vertical_scroll_controller.h"

namespace game {
namespace {

const engine::Register<BundleShopPage> registered{"BundleShopPage"};
const engine::Register<ShopPage> registeredPage{"ShopPage"};

constexpr float ListHeight = 13.34955f;
constexpr engine::Vec3 coinsStartPosition{-0.2f, 0, 0};

// Dims the screen at once, because the loading screen that has just disappeared was dark, too.
template <class T>
T* ShowResult(std::string_view dialog) {
  if (auto* library = DialogLibrary::Instance()) library->ShowDialogBackgroundFast();
  return DialogManager::Instance()->ShowDialog<T>(dialog);
}

// Shows that the purchase has succeeded. When the player closes the dialog, coins fly to the coin counter:
// the larger the offer, the more.
void ShowPurchaseSuccess(const ShopOffer& offer, HeldCoins bought, std::function<void()> onClosed) {
  auto* successDialog = ShowResult<PurchaseSuccessDialog>("PurchaseSuccessDialog");
  if (!successDialog) return onClosed();
  const int flyingCoins = offer.Order * 3 + 5;
  // HeldCoins can't be copied, but the callback must be copyable.
  const auto coins = std::make_shared<HeldCoins>(std::move(bought));
  successDialog->Init(InventoryItemType::Coins, [coins, flyingCoins, onClosed = std::move(onClosed)](auto) {
    MapUIAnimationController::StartCoinCollectAnimation(std::move(*coins), flyingCoins, coinsStartPosition);
    onClosed();
  });
}

void ShowPurchaseFailure(std::function<void()> onClosed) {
  auto* failed = ShowResult<DefaultDialog>("PurchaseFailedDialog");
  if (!failed) return onClosed();
  failed->OnDialogClosedAction = std::move(onClosed);
}

}  // namespace

void BundleShopPage::Describe(engine::Fields& fields) {
  fields("CurrentBundleContent", CurrentBundleContent);
}

void BundleShopPage::OnCreated() {
  CurrentBundleContent->Init(
      BuyCoinsDialog::STORE,
      {.OnOffline = [] { DialogManager::Instance()->ShowDialog("NoConnectionDialog"); },
       .OnCompleted = [this](const ShopOffer& offer, PurchaseResult result,
                             HeldCoins coins) { AfterPurchaseCompleted(offer, result, std::move(coins)); }});
}

void BundleShopPage::AfterPurchaseCompleted(const ShopOffer& offer, PurchaseResult result, HeldCoins coins) {
  const auto unlock = [content = engine::Ref<BundleContent>(CurrentBundleContent)] {
    if (content) content->EnableColliders();
  };
  if (result == PurchaseResult::Bought)
    ShowPurchaseSuccess(offer, std::move(coins), unlock);
  else if (result == PurchaseResult::Failed)
    ShowPurchaseFailure(unlock);
  else
    unlock();
}

// --- Page layout ---

void ShopPage::Describe(engine::Fields& fields) {
  fields("BackgroundImage", BackgroundImage);
  fields("LeftMaskBackground", LeftMaskBackground);
  fields("BundleContainer", BundleContainer);
}

void ShopPage::OnStart() {
  MapManager::Instance()->CurrentContainerManager->PageWillBeActive.Subscribe(*this, [](MapPage page) {
    if (page == MapPage::Shop) TessaryBillingHelper::RequestPrices();
  });
  MapPageSizer& sizer = *MapManager::Instance()->CurrentMapPageSizer;
  sizer.OnResize.Subscribe(*this, [this](float width) { SetScrollColliderSize(width); });
  if (sizer.CurrentWidth > 0) SetScrollColliderSize(sizer.CurrentWidth);
}

void ShopPage::ChangeBackGroundSize() {
  for (const auto& ground : {BackgroundImage, LeftMaskBackground})
    ground->SetScale({CameraHelper->Width + 0.46f, CameraHelper->Height, 1});
}

// Lays out the page: the list of offers fills the space between the bars. The list never gets smaller than
// designed, because the whole page is scaled down instead. The first call also creates the offers.
void ShopPage::SetScrollColliderSize(float width) {
  ChangeBackGroundSize();
  BundleContent& offers = *BundleContainer->CurrentBundleContent;
  VerticalScrollController& list = *offers.ScrollController;
  const float extraHeight = MapManager::Instance()->CurrentMapPageSizer->CenterPanelExtend;
  const float offset = -extraHeight / 2;
  list.ScrollArea->Size = {width, ListHeight + std::max(extraHeight, 0.0f)};
  list.SetOffsets(std::min(offset, 0.0f), std::min(offset, 0.0f));
  list.ScrollArea->Host().SetPosition({0, offset, 0});
  if (_isPrepared) return list.FitToArea();
  _isPrepared = true;
  offers.Prepare();
  offers.ShowAllOffers(false);
}

}  // namespace game
