#include "store/tessary_billing_helper.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "analytics/attribution_event_helper.h"
#include "analytics/event_sender.h"
#include "analytics/facebook_events.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/paid_goods.h"
#include "data/transactions_completed.h"
#include "data/user_id_helper.h"
#include "engine/guard.h"
#include "engine/loop.h"
#include "engine/value.h"
#include "shell/log_manager.h"
#include "shell/task.h"
#include "store/purchased_goods.h"
#include "store/sales_data.h"
#include "ui/tessary_scene_manager.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

constexpr LogTags tag = LogTags::TessaryBillingHelper;
// Timeouts and delays in seconds of game time, which is paused while a window of the store is open.
constexpr float ConnectTimeout = 10, PurchaseTimeout = 60, ResultTimeout = 5, DeliveryTimeout = 1,
                RetryDelay = 10;
// Returned by the store with the purchase. The game doesn't need it.
constexpr const char* PurchasePayload = "brisklet_";

double Now() { return engine::Loop::Instance()->Now(); }
int Coins() { return InventoryHelper::Instance()->GetItemAmount(InventoryItemType::Coins); }

// Returns the store's order id for a purchase, or an empty string if `transactionInfo` contains none.
std::string GetOrderId(const std::string& transactionInfo) {
  try {
    return engine::Value::Parse(transactionInfo)["orderId"].AsString();
  } catch (const engine::ValueError&) {
    return {};
  }
}

// Reports a purchase to analytics. `product`: empty if the store no longer lists it. The price is then
// unknown.
void ReportPurchase(const BillingFacade::Purchase& purchase, const std::optional<BillingProduct>& product,
                    const std::string& reason, int coinsBefore, bool isFirst) {
  const BillingProduct* listed = product ? &*product : nullptr;
  if (isFirst) AttributionEventHelper::SendFirstPurchaseEvent(listed);
  EventSender::SendPurchaseAnalyticsData(
      {.Success = true,
       .Product = product.value_or(BillingProduct{.Identifier = purchase.ProductId}),
       .TransactionId = purchase.TransactionId,
       .OrderId = GetOrderId(purchase.TransactionInfo),
       .CoinsBefore = coinsBefore,
       .TriggerReason = reason});
  AttributionEventHelper::SendPurchaseEvent(listed);
  if (listed) FacebookEvents::SendPurchase(listed->Price, listed->Currency);
}

}  // namespace

TessaryBillingHelper::TessaryBillingHelper() {
  using Self = TessaryBillingHelper;
  BillingFacade& store = _billingFacade;
  store.OnInitializeResult.Subscribe(*this, std::bind_front(&Self::PerformOnInitializeResult, this));
  store.OnQueryInventoryResult.Subscribe(*this, std::bind_front(&Self::PerformInventoryResult, this));
  store.OnPurchaseFail.Subscribe(*this, std::bind_front(&Self::PerformOnPurchaseFail, this));
  store.OnPurchaseSuccess.Subscribe(*this, [this](const BillingFacade::Purchase& purchase) {
    StartTask(DoAfterPurchase(*this, purchase), LifeTime::App);
  });
  store.OnLog.Subscribe(*this, [](const std::string& message) { LogManager::Debug(tag, message); });
}

// --- Connection to the store ---

bool TessaryBillingHelper::IsConnecting() const { return Now() < _connectingUntil; }

void TessaryBillingHelper::Init() {
  if (IsConnecting()) return;
  // If the last attempt to connect got no response, InitializeBilling only ends that attempt. It has to be
  // called a second time to start a new one.
  if (_connectingUntil > 0 && !_isConnected) _billingFacade.InitializeBilling();
  _connectingUntil = Now() + ConnectTimeout;
  if (_isConnected)
    QueryInventory();
  else
    _billingFacade.InitializeBilling();
}

void TessaryBillingHelper::RequestPaidPurchases() {
  if (_billingIsReady) return _billingFacade.RetryPurchases();
  if (IsConnecting()) _connectingUntil = Now();
  Init();
}

void TessaryBillingHelper::QueryInventory() {
  _billingFacade.QueryInventory({SalesData::ProductBundleIds.begin(), SalesData::ProductBundleIds.end()});
}

void TessaryBillingHelper::PerformOnInitializeResult(bool success, const std::string& errorMessage) {
  _connectingUntil = success ? Now() + ConnectTimeout : 0;  // the prices are still missing
  if (!success) return LogManager::Debug(tag, "Payment init failed:{0}", errorMessage);
  _isConnected = true;
  QueryInventory();
}

// Called when the store has sent its products and prices.
void TessaryBillingHelper::PerformInventoryResult(bool success, const std::vector<BillingProduct>& products) {
  _connectingUntil = 0;
  LogManager::Debug(tag, "Payment inventory result: {0}, products: {1}", success, products.size());
  if (!success) return;
  _products = products;
  if (!_billingIsReady) {
    _billingIsReady = true;
    _billingFacade.RetryPurchases();
  }
  engine::RunGuarded("The prices", [&] { CachePrices(products); });  // usable even if they can't be stored
  PricesReceived();
  // The store is connected and has been asked to deliver paid purchases. If the result of a purchase is still
  // unclear, stop waiting for it after a short while. If the store delivers the purchase later, the player
  // still gets the goods.
  for (const auto& [product, pending] : _purchasesInProgress)
    if (pending.HasUnclearError)
      StartTask(GiveUpLater(*this, product, pending.OrderNumber, DeliveryTimeout), LifeTime::App);
}

void TessaryBillingHelper::ExecuteAfterBillingIsReady(std::function<void(bool)> action) {
  if (_billingIsReady) return action(true);
  Init();
  StartTask(WaitUntilReady(*this, std::move(action)), LifeTime::App);
}

engine::Routine TessaryBillingHelper::WaitUntilReady(engine::Ref<TessaryBillingHelper> helper,
                                                     std::function<void(bool)> action) {
  co_await engine::Until([helper] { return !helper || !helper->IsConnecting(); });
  if (helper) action(helper->_billingIsReady);
}

// --- Purchases ---

void TessaryBillingHelper::StartPurchase(Order order) {
  const std::string product = order.ProductId;
  LogManager::Debug(tag, "Starting purchase for product {0}.", product);
  if (const PendingPurchase* earlier = FindPending(product)) {
    LogManager::Warning(tag, "There is already an operation for this product waiting: {0}", product);
    // Only one order for a product can wait for its goods. An earlier order that already has them makes way.
    if (!earlier->HasGoods) return order.OnDone(PurchaseResult::Unknown, {});
    GiveUp(product);
  }
  const int orderNumber = ++_lastOrderNumber;
  _purchasesInProgress.insert_or_assign(product, PendingPurchase{std::move(order), orderNumber});
  ExecuteAfterBillingIsReady([this, product, orderNumber](bool ready) {
    if (!IsPending(product, orderNumber)) return;
    if (!ready || !engine::RunGuarded("An order", PaidGoods::RecordOrder)) {
      LogManager::Warning(tag, "Purchase failed: {0}", product);
      return Finish(product, PurchaseResult::Failed);
    }
    StartTask(GiveUpLater(*this, product, orderNumber, PurchaseTimeout), LifeTime::App);
    _billingFacade.StartPurchase(product, PurchasePayload);
  });
}

TessaryBillingHelper::PendingPurchase* TessaryBillingHelper::FindPending(const std::string& productId) {
  const auto found = _purchasesInProgress.find(productId);
  return found == _purchasesInProgress.end() ? nullptr : &found->second;
}

bool TessaryBillingHelper::IsPending(const std::string& productId, int orderNumber) {
  const PendingPurchase* pending = FindPending(productId);
  return pending && pending->OrderNumber == orderNumber;
}

std::string TessaryBillingHelper::TriggerReason(const std::string& productId) {
  const PendingPurchase* pending = FindPending(productId);
  return pending ? pending->Order.Reason : "Store";
}

engine::Routine TessaryBillingHelper::GiveUpLater(engine::Ref<TessaryBillingHelper> helper,
                                                  std::string productId, int orderNumber, float seconds) {
  co_await engine::Seconds(seconds);
  if (!helper || !helper->IsPending(productId, orderNumber)) co_return;
  helper->GiveUp(productId);
  helper->_billingFacade.RetryPurchases();  // the player may have paid, and only the response was lost
}

void TessaryBillingHelper::GiveUp(const std::string& productId) {
  if (!_purchasesInProgress.at(productId).HasUnclearError) _abandonedProducts.insert(productId);
  Finish(productId, PurchaseResult::Unknown);
}

void TessaryBillingHelper::PurchaseBehindLoadingScreen(Order order) {
  TessarySceneManager::ShowLoading(LoadingType::Loading);
  FacebookEvents::SendInitiatedCheckout();
  order.OnDone = [onDone = std::move(order.OnDone)](PurchaseResult result, HeldCoins coins) {
    // HeldCoins can't be copied, but the callback must be copyable.
    const auto sharedCoins = std::make_shared<HeldCoins>(std::move(coins));
    TessarySceneManager::HideLoading([onDone, result, sharedCoins] {
      if (result == PurchaseResult::Unknown) ToastManager::ShowTerm("Message_PurchaseUnanswered");
      onDone(result, std::move(*sharedCoins));
    });
  };
  StartPurchase(std::move(order));
}

engine::Routine TessaryBillingHelper::DoAfterPurchase(engine::Ref<TessaryBillingHelper> helper,
                                                      BillingFacade::Purchase purchase) {
  co_await engine::NextFrame();
  if (helper) helper->HandlePurchase(purchase);
}

void TessaryBillingHelper::HandlePurchase(const BillingFacade::Purchase& purchase) {
  const std::string& product = purchase.ProductId;
  if (TransactionsCompleted::Instance()->KeyExists(purchase.TransactionId)) {
    LogManager::Debug(tag, "{0} was already delivered.", product);
    _billingFacade.ConsumePurchase(purchase.TransactionId);
    // A dialog may be waiting for another purchase of this product.
    if (!purchase.Retry) WaitForResult(product);
    return;
  }
  // A purchase is older if the store delivers it again, or if it arrives after the game has stopped waiting.
  const bool isLate = _abandonedProducts.erase(product) > 0;
  const bool isOlder = purchase.Retry || isLate;
  std::optional<HeldCoins> coins = Grant(purchase);
  if (coins) _billingFacade.ConsumePurchase(purchase.TransactionId);
  if (isOlder) {
    if (coins) HandleOlderPurchase(product, std::move(*coins));
  } else if (coins) {
    Finish(product, PurchaseResult::Bought, std::move(*coins));
  } else {
    Finish(product, PurchaseResult::Unknown);
  }
}

// Returns the goods that belong to a purchase. If there are none, or if the purchase can't be recorded
// because it has no id, logs this and returns nothing.
std::optional<Rewards> TessaryBillingHelper::FindGoods(const BillingFacade::Purchase& purchase) {
  const std::string& product = purchase.ProductId;
  const PendingPurchase* pending = FindPending(product);
  std::optional<Rewards> goods = pending ? pending->Order.Goods : GoodsOf(product);
  if (goods && !purchase.TransactionId.empty()) return goods;
  const bool isListed = goods || GetBillingProduct(product);
  if (isListed)
    LogManager::Error(tag, "User has been charged however that package can not be found: {0}", product);
  else
    LogManager::Warning(tag, "No real purchase for {0}.", product);
  return {};
}

// Gives the player what they bought. The result contains the purchased coins, so that the caller can animate
// them. If the goods can't be granted, returns nothing, and the store delivers the purchase again later.
std::optional<HeldCoins> TessaryBillingHelper::Grant(const BillingFacade::Purchase& purchase) {
  const std::optional<Rewards> goods = FindGoods(purchase);
  if (!goods) return {};
  const bool isAwaited = FindPending(purchase.ProductId) != nullptr;
  const std::string reason = TriggerReason(purchase.ProductId);
  const int coinsBefore = Coins();
  const bool isFirst = !UserIdHelper::Instance()->IsPaidUser;
  HeldCoins coins;
  const bool isStored = engine::RunGuarded(
      "A purchase", [&] { coins = GrantPurchase(purchase.TransactionId, purchase.ProductId, *goods); });
  if (!isStored) {
    ScheduleRetry();
    return {};
  }
  if (!isAwaited) RetryAppliedWithoutAnyAction = true;
  InventoryHelper::Instance()->PurchaseGranted();
  engine::RunGuarded("The report of a purchase", [&] {
    ReportPurchase(purchase, GetBillingProduct(purchase.ProductId), reason, coinsBefore, isFirst);
  });
  return coins;
}

// Asks the store again after RetryDelay. If a retry is already scheduled, postpones it.
void TessaryBillingHelper::ScheduleRetry() {
  const bool isScheduled = _retryAt > 0;
  _retryAt = Now() + RetryDelay;
  if (!isScheduled) StartTask(RetryLater(*this), LifeTime::App);
}

engine::Routine TessaryBillingHelper::RetryLater(engine::Ref<TessaryBillingHelper> helper) {
  co_await engine::Until([helper] { return !helper || Now() >= helper->_retryAt; });
  if (!helper) co_return;
  helper->_retryAt = 0;
  helper->_billingFacade.RetryPurchases();
}

void TessaryBillingHelper::Finish(const std::string& productId, PurchaseResult result, HeldCoins coins) {
  const auto pending = _purchasesInProgress.extract(productId);
  if (pending && (result == PurchaseResult::Bought || !pending.mapped().HasGoods))
    pending.mapped().Order.OnDone(result, std::move(coins));
}

// Called when the store has delivered an earlier purchase. If a dialog is waiting for the same product,
// reports success to it, because the player now has the goods.
void TessaryBillingHelper::HandleOlderPurchase(const std::string& productId, HeldCoins coins) {
  PendingPurchase* pending = FindPending(productId);
  if (!pending) return;
  pending->HasGoods = true;
  const PurchaseCallback onDone = pending->Order.OnDone;  // a copy, as the callback may remove the original
  onDone(PurchaseResult::Bought, std::move(coins));
}

void TessaryBillingHelper::WaitForResult(const std::string& productId) {
  const PendingPurchase* pending = FindPending(productId);
  if (!pending) return;
  if (pending->HasGoods) return Finish(productId, PurchaseResult::Unknown);  // the goods arrived earlier
  StartTask(GiveUpLater(*this, productId, pending->OrderNumber, ResultTimeout), LifeTime::App);
}

void TessaryBillingHelper::PerformOnPurchaseFail(const BillingFacade::Failure& failure) {
  LogManager::Debug(tag, "Fail on productId:{0}, due to:{1}, is retry:{2}", failure.ProductId,
                    failure.Message, failure.Retry);
  if (const auto product = GetBillingProduct(failure.ProductId))
    EventSender::SendPurchaseAnalyticsData({.Product = *product,
                                            .CoinsBefore = Coins(),
                                            .Error = failure.Message,
                                            .TriggerReason = TriggerReason(failure.ProductId)});
  if (failure.Retry) return;
  const bool isUnclear = failure.Code == BillingFacade::ErrorCode::UnknownError;
  // The failure may belong to an earlier order, for which the game has stopped waiting. The pending order
  // then still gets its own result.
  const bool isOfEarlierOrder = _abandonedProducts.erase(failure.ProductId) > 0;
  if (!isOfEarlierOrder && !isUnclear) return Finish(failure.ProductId, PurchaseResult::Failed);
  PendingPurchase* pending = FindPending(failure.ProductId);
  if (!isOfEarlierOrder && pending) pending->HasUnclearError = true;
  WaitForResult(failure.ProductId);
  if (isUnclear) RequestUnclearResult();
}

// An unknown error doesn't say whether the payment has succeeded. So the game asks the store to deliver paid
// purchases, and asks again a few seconds later. It also requests the prices: if they arrive but no purchase
// does, the game stops waiting for the purchase (see PerformInventoryResult).
void TessaryBillingHelper::RequestUnclearResult() {
  _billingFacade.RetryPurchases();
  QueryInventory();
  ScheduleRetry();
}

}  // namespace game
