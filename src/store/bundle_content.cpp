#include "store/bundle_content.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "analytics/statistics_manager.h"
#include "backend/network_helper.h"
#include "data/inventory_helper.h"
#include "data/level_helper.h"
#include "data/life_status_helper.h"
#include "engine/collider.h"
#include "engine/fields.h"
#include "engine/template.h"
#include "engine/tween.h"
#include "shell/camera_helper.h"
#include "shell/sorting_tools.h"
#include "store/bundle_entry.h"
#include "store/purchased_goods.h"
#include "store/sales_data.h"
#include "ui/toast_manager.h"
#include "ui/vertical_scroll_controller.h"

namespace game {
namespace {

const engine::Register<BundleContent> registered{"BundleContent"};

constexpr float Top = -0.5f, BundleHeight = 5.05f;
constexpr float MoreOffersHeight = 2, BottomMargin = 0.675f;  // below the last offer
// New rows slide in from beyond the right edge of the screen. OffscreenX is far enough out on phones, but not
// on wider screens.
constexpr float OffscreenX = 10, HalfRowWidth = 4.85f, SlideSeconds = 0.5f, RowDelay = 0.05f;
constexpr int HighestRank = 6;  // of a bundle or a pack of coins (ShopOffer::Order)

int CoinsOf(const BundlePackage& bundle) { return bundle.Coins; }
int CoinsOf(const CoinData& pack) { return pack.CoinAmount; }

// At first, the shop shows only the offers of two adjacent ranks. Returns the higher one. `bought`: rank of
// the largest bundle that the player has bought, or 0. `lowestListed`: lowest rank among the listed bundles.
int UpperInitialRank(int bought, int lowestListed) {
  const int suitable = bought == 1 ? 2 : std::max(bought, 1);  // the smallest bundle is only offered once
  return std::min(std::max(suitable, lowestListed) + 1, HighestRank);
}

bool HasRankOrNextLower(const ShopEntry& entry, int rank) {
  return entry.Offer.Order == rank || entry.Offer.Order == rank - 1;
}

}  // namespace

void BundleContent::Describe(engine::Fields& fields) {
  fields("BundleEntryPrefab", BundleEntryPrefab);
  fields("CoinEntryPrefab", CoinEntryPrefab);
  fields("CoinsHeight", CoinsHeight);
  fields("ScrollController", ScrollController);
  fields("MoreOffersButton", MoreOffersButton);
  fields.Action("OnMoreOffersClick", [this] { ShowAllOffers(true); });
}

void BundleContent::OnCreated() {
  TessaryBillingHelper* billing = TessaryBillingHelper::Instance();
  if (!billing) return;
  InventoryHelper::Instance()->PurchaseGranted.Subscribe(*this, [this] {
    if (!_isPrepared) return;
    Prepare();
    if (_showsAll)
      ShowAllOffers(false);
    else
      ShowInitialEntries();
  });
  billing->PricesReceived.Subscribe(*this, [this] { ShowPrices(); });
}

void BundleContent::Init(std::string reason, PurchaseCallbacks callbacks) {
  _reason = std::move(reason);
  _callbacks = std::move(callbacks);
}

template <class Entry, class Offer>
void BundleContent::AddEntry(Entries& entries, const engine::Template& prefab, const Offer& offer) {
  if (CoinsOf(offer) < _needed) return;
  engine::Node& row = ScrollController->AddItemFromTemplate({}, prefab, 1);
  SortingTools::IncreaseSortingLayer(row, ScrollController->Content->Layer, 0);
  row.SetActive(false);  // until Place is called
  Entry& entry = *row.template Get<Entry>();
  entry.Button->Host().Tag = MoreOffersButton->Tag;  // reacts to taps whenever that button does
  entry.Button->SetEnabled(!_isLocked);
  entry.SetContent(offer, [this](const ShopOffer& sold) { StartPurchase(sold); });
  entries.emplace_back(entry);
}

void BundleContent::Prepare() {
  _isPrepared = true;
  ScrollController->RemoveAllItems();
  _bundles.clear();
  _packs.clear();
  const bool hasBoughtBundle = HighestBoughtPackageOrder() > 0;
  const bool allowsUnlimitedLives = !LifeStatusHelper::Instance()->IsManagedByRewardServer();
  for (const BundlePackage& bundle : SalesData::Bundles) {
    const bool isForBeginners = bundle.Order == 1;
    if (isForBeginners && hasBoughtBundle) continue;
    if (bundle.UnlimitedLivesDuration > 0 && !allowsUnlimitedLives) continue;
    AddEntry<BundleEntry>(_bundles, *BundleEntryPrefab, bundle);
  }
  if (hasBoughtBundle) std::ranges::reverse(_bundles);  // the largest one comes first
  for (const CoinData& pack : SalesData::BundleCoins) AddEntry<CoinsEntry>(_packs, *CoinEntryPrefab, pack);
  TessaryBillingHelper::RequestPrices();
}

bool BundleContent::HasOfferFor(int coins) {
  const auto isEnough = [coins](const auto& offer) { return CoinsOf(offer) >= coins; };
  return BillingFacade::HasStore() && (std::ranges::any_of(SalesData::Bundles, isEnough) ||
                                       std::ranges::any_of(SalesData::BundleCoins, isEnough));
}

void BundleContent::ShowPrices() {
  for (const Entries* entries : {&_bundles, &_packs})
    for (const auto& entry : *entries) entry->ShowPrice();
}

void BundleContent::Place(ShopEntry& entry, float y, bool slides, float delay) {
  engine::Node& row = entry.Host();
  engine::KillTweens(row);
  row.SetActive(true);
  const float rightEdge = CameraHelper->Right.x / row.Parent()->WorldScale().x;
  row.SetPosition({slides ? std::max(OffscreenX, rightEdge + HalfRowWidth) : 0, y, 0});
  if (slides) engine::MoveToX(row, 0, SlideSeconds).SetEase(engine::Ease::OutBack).SetDelay(delay);
}

// Shows the offers of two adjacent ranks (see UpperInitialRank). Players who have bought a bundle also see
// the smallest pack of coins.
void BundleContent::ShowInitialEntries() {
  _showsAll = false;
  const int bought = HighestBoughtPackageOrder();
  // The list starts or ends with the smallest bundle.
  const auto [lowest, highest] =
      _bundles.empty() ? std::pair(1, HighestRank)
                       : std::minmax({_bundles.front()->Offer.Order, _bundles.back()->Offer.Order});
  const int rank = UpperInitialRank(bought, lowest);
  const int bundleRank = std::min(rank, highest);  // there may be no bundle of that rank

  float y = Top, delay = 0;
  const auto showNext = [&](ShopEntry& entry, float height) {
    Place(entry, y, true, delay);
    delay += RowDelay;
    y -= height;
  };
  for (const auto& bundle : _bundles)
    if (HasRankOrNextLower(*bundle, bundleRank)) showNext(*bundle, BundleHeight);
  for (const auto& pack : _packs) {
    const bool isSmallest = pack->Offer.Order == 1;
    if (HasRankOrNextLower(*pack, rank) || (isSmallest && bought > 0)) showNext(*pack, CoinsHeight);
  }
  MoreOffersButton->SetActive(true);
  MoreOffersButton->SetPosition({0, y - MoreOffersHeight / 2, -5});
  ScrollController->SetContentSize(MoreOffersHeight - y, false);
}

void BundleContent::ShowAllOffers(bool animated) {
  _showsAll = true;
  MoreOffersButton->SetActive(false);
  float y = Top, delay = 0;
  for (const auto& bundle : _bundles) {
    Place(*bundle, y, animated && !bundle->Host().ActiveSelf(), delay);
    delay += RowDelay;
    y -= BundleHeight;
  }
  for (const auto& pack : _packs) {
    Place(*pack, y, animated && !pack->Host().ActiveSelf(), 0);
    y -= CoinsHeight;
  }
  ScrollController->SetContentSize(BottomMargin - y, false);
}

// Buys an offer behind a loading screen. Without an app store, shows a message that the game's shop will open
// later.
void BundleContent::StartPurchase(const ShopOffer& offer) {
  const bool isForSale = HasOfferFor(offer.Coins());  // always false without an app store
  if (!isForSale) return ToastManager::ShowTerm("ComingSoon");
  if (_isLocked) return;
  if (!NetworkHelper::IsThereConnection()) return _callbacks.OnOffline();
  DisableColliders();
  _callbacks.OnStarted();
  const auto onDone = [self = engine::Ref(*this), offer](PurchaseResult result, HeldCoins coins) {
    const int level = LevelHelper::Instance()->GetHighestLevelUserWon() + 1;
    StatisticsManager::Notify(&IEventStatistics::OnIAP, "IAP", std::to_string(level), offer.ProductId,
                              std::string(result == PurchaseResult::Bought ? "True" : "False"));
    if (self) self->_callbacks.OnCompleted(offer, result, std::move(coins));
  };
  TessaryBillingHelper::Instance()->PurchaseBehindLoadingScreen(
      {offer.ProductId, offer.Goods, _reason, onDone});
}

void BundleContent::SetCollidersEnabled(bool enabled) {
  _isLocked = !enabled;
  for (const Entries* entries : {&_bundles, &_packs})
    for (const auto& entry : *entries) entry->Button->SetEnabled(enabled);
  if (enabled)
    ScrollController->Unlock();
  else
    ScrollController->Lock();
}

}  // namespace game
