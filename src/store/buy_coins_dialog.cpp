#include "store/buy_coins_dialog.h"

#include <algorithm>

#include "analytics/event_sender.h"
#include "backend/network_helper.h"
#include "data/booster_catalogue.h"
#include "data/inventory_helper.h"
#include "data/life_status_helper.h"
#include "data/user_id_helper.h"
#include "dialogs/purchase_success_dialog.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "engine/texts.h"
#include "shell/log_manager.h"
#include "store/purchased_goods.h"
#include "store/sales_data.h"
#include "store/tessary_billing_helper.h"
#include "ui/dialog_library.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

const engine::Register<BuyCoinsDialog> registered{"BuyCoinsDialog"};

// Layouts of the dialog with one hidden row, and with two.
constexpr struct {
  float PanelHeight, PanelY, ReferenceHeight, OffsetY, IPadOffsetY, RowsY;
} shrunkLayouts[] = {{10.628f, 0.68f, 13.184f, -0.82f, -0.82f, 1.816f},
                     {8.824f, 1.585f, 11.368f, -2.15f, -1.9f, 3.632f}};

}  // namespace

std::string BuyCoinsDialog::EgoIdToTriggerReason(int egoId) {
  return egoId <= 0 ? "" : "EGO-" + std::to_string(std::min(egoId, 5));
}

std::string BuyCoinsDialog::InventoryItemTypeToTriggerReason(InventoryItemType type) {
  using enum InventoryItemType;
  if (type == Life || FindBooster(type)) return std::string(Name(type));
  if (type == UnlimitedLife) return "UnlimitedLives";
  if (type != Extra5Moves)  // its reason comes from EgoIdToTriggerReason
    LogManager::Warning(LogTags::BuyCoinsDialog,
                        "Cannot convert to Trigger reason from InventoryItemType:{0}", Name(type));
  return "";
}

void BuyCoinsDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("Rows", Rows);
  fields("LeftPanel", LeftPanel);
  fields("RightPanel", RightPanel);
  fields("RowLines", RowLines);
  fields("CoinsText", CoinsText);
  fields("UnlimitedBanners", UnlimitedBanners);
  fields("UnlimitedHoursText", UnlimitedHoursText);
  fields("CostsText", CostsText);
  static constexpr const char* buttons[] = {"Buy1", "Buy2", "Buy3", "Buy4", "Buy5", "Buy6"};
  for (size_t i = 0; i < std::size(buttons); ++i)
    fields.Action(buttons[i], [this, i] { BuyButtonClicked(i); });
}

void BuyCoinsDialog::DialogCreated() {
  _packs = SalesData::Coins;
  if (LifeStatusHelper::Instance()->IsManagedByRewardServer())  // unlimited lives have no effect then
    std::erase_if(_packs, [](const CoinData& pack) { return pack.LifeTime > 0; });
  ReverseRowsIfNeeded();
  SimpleDialog::DialogCreated();
  ShowPacks();
  ShowPrices();
  TessaryBillingHelper::Instance()->PricesReceived.Subscribe(*this, [this] { ShowPrices(); });
  TessaryBillingHelper::RequestPrices();
  EventSender::SendBuyCoinsDialogOpenEvent(
      InventoryHelper::Instance()->GetItemAmount(InventoryItemType::Coins), STORE);
}

void BuyCoinsDialog::ReverseRowsIfNeeded() {
  _reverseOrdered = UserIdHelper::Instance()->IsPaidUser;
  if (!_reverseOrdered) return;
  for (size_t i = 0; i < RowLines.size() / 2; ++i) {
    engine::Node &upper = *RowLines[i], &lower = *RowLines[RowLines.size() - 1 - i];
    const engine::Vec3 upperPosition = upper.Position();
    upper.SetPosition(lower.Position());
    lower.SetPosition(upperPosition);
  }
}

// Fills a row for each pack, and hides the remaining rows. The server can reduce the number of packs.
void BuyCoinsDialog::ShowPacks() {
  for (size_t i = 0; i < RowLines.size(); ++i) {
    const bool sold = i < _packs.size();
    RowLines[i]->SetActive(sold);
    if (!sold) continue;
    const CoinData& pack = _packs[i];
    CoinsText[i]->SetText(engine::Format("{0:n0}", pack.CoinAmount));
    UnlimitedBanners[i]->SetActive(pack.LifeTime > 0);
    UnlimitedHoursText[i]->SetText(std::to_string(pack.LifeTime) + engine::Term("hoursStr"));
  }
}

void BuyCoinsDialog::ShowPrices() {
  for (size_t i = 0; i < std::min(CostsText.size(), _packs.size()); ++i)
    CostsText[i]->SetText(TessaryBillingHelper::PriceToShow(_packs[i].PackageName));
}

void BuyCoinsDialog::DoNotDisplayUnder(int needed) {
  for (const size_t smallPacks : {2, 1})
    if (_packs.size() >= smallPacks && _packs[smallPacks - 1].CoinAmount < needed) return Shrink(smallPacks);
}

// `hiddenRows`: number of small packs to hide, 1 or 2.
void BuyCoinsDialog::Shrink(size_t hiddenRows) {
  const auto& layout = shrunkLayouts[hiddenRows - 1];
  for (size_t i = 0; i < hiddenRows; ++i) RowLines[i]->SetActive(false);
  for (const auto& panel : {LeftPanel, RightPanel}) {
    panel->Size.y = layout.PanelHeight;
    panel->Host().SetPosition({panel->Host().Position().x, layout.PanelY});
  }
  if (!_reverseOrdered) Rows->SetPosition({Rows->Position().x, layout.RowsY});
  ReferenceHeight = layout.ReferenceHeight;
  OffsetY = layout.OffsetY;
  IPadOffsetY = layout.IPadOffsetY;
  DialogManager::Instance()->RescaleDialogs();
  PutMiddle();
}

void BuyCoinsDialog::BuyButtonClicked(size_t index) {
  if (!NetworkHelper::IsThereConnection()) {
    DialogManager::Instance()->ShowDialog("NoConnectionDialog");
    return;
  }
  if (_purchasing || index >= _packs.size()) return;
  _purchasing = true;
  DisableColliders();
  const CoinData pack = _packs[index];
  const auto onDone = [self = engine::Ref(*this)](PurchaseResult result, HeldCoins) {
    if (self) self->AfterPurchaseCompleted(result);
  };
  TessaryBillingHelper::Instance()->PurchaseBehindLoadingScreen(
      {pack.PackageName, GoodsOf(pack), STORE, onDone});
}

void BuyCoinsDialog::AfterPurchaseCompleted(PurchaseResult result) {
  _bought |= result == PurchaseResult::Bought;
  if (_bought) return Close();
  _purchasing = false;
  EnableColliders();
  if (result == PurchaseResult::Failed) DialogManager::Instance()->ShowDialog("PurchaseFailedDialog");
}

void BuyCoinsDialog::OnDialogClosed() {
  if (!_bought) {
    if (_onClosed) _onClosed(InventoryItemType::None);
    return;
  }
  if (auto* library = DialogLibrary::Instance()) library->ShowDialogBackgroundFast();
  if (auto* successDialog =
          DialogManager::Instance()->ShowDialog<PurchaseSuccessDialog>("PurchaseSuccessDialog"))
    successDialog->Init(InventoryItemType::Coins, _onClosed);
}

}  // namespace game
