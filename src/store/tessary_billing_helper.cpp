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
  _billingFacade.OnInitializeResult.Subscribe(
      *this, [this](bool result, const std::string& error) { PerformOnInitializeResult(result, error); });
  _billingFacade.OnQueryInventoryResult.Subscribe(
      *this, [this](bool result, const auto& products) { PerformInventoryResult(result, products); });
  _billingFacade.OnPurchaseFail.Subscribe(*this,
                                          [this](const auto& failure) { PerformOnPurchaseFail(failure); });
  _billingFacade.OnPurchaseSuccess.Subscribe(
      *this, [this](const auto& purchase) { StartTask(DoAfterPurchase(*this, purchase), LifeTime::App); });
  _billingFacade.OnLog.Subscribe(*this, [](const std::string& message) { LogManager::Debug(tag, message); });
}

// --- Connection to the store ---

bool TessaryBillingHelper::IsConnecting() const { return Now() < _connectingUntil; }

void TessaryBillingHelper::Init() {
  if (IsConnecting()) return;
  // If the last attempt to connect got no response, InitializeBilling only ends that attempt. It has to be
  // called a second time to start a new one.
  if (_connectingUntil > 0 && !_firstInit) _billingFacade.InitializeBilling();
  _connectingUntil = Now() + ConnectTimeout;
  if (_firstInit)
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

void TessaryBillingHelper::PerformOnInitializeResult(bool result, const std::string& errorMessage) {
  _connectingUntil = result ? Now() + ConnectTimeout : 0;
  if (!result) return LogManager::Debug(tag, "Payment init failed:{0}", errorMessage);
  _firstInit = true;
  QueryInventory();
}

void TessaryBillingHelper::PerformInventoryResult(bool result, const std::vector<BillingProduct>& products) {
  _connectingUntil = 0;
  LogManager::Debug(tag, "Payment inventory result: {0}, products: {1}", result, products.size());
  if (!result) return;
  _products = products;
  if (!std::exchange(_billingIsReady, true)) _billingFacade.RetryPurchases();
  engine::RunGuarded("The prices", [&] { CachePrices(products); });  // usable even if they can't be stored
  PricesReceived();
  // The store is connected and has been asked to deliver paid purchases. If the result of a purchase is still
  // unclear, stop waiting for it after a short while. If the store delivers the purchase later, the player
  // still gets the goods.
  for (const auto& [product, pending] : _purchasesInProgress)
    if (pending.HasUnclearError)
      StartTask(GiveUpLater(*this, product, pending.Number, DeliveryTimeout), LifeTime::App);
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
  if (const auto other = _purchasesInProgress.find(product); other != _purchasesInProgress.end()) {
    LogManager::Warning(tag, "There is already an operation for this product waiting: {0}", product);
    if (!other->second.HasGoods) return order.OnDone(PurchaseResult::Unknown, {});
    GiveUp(product);
  }
  const int number = ++_lastPurchaseNumber;
  _purchasesInProgress.insert_or_assign(product, PendingPurchase{std::move(order), number});
  ExecuteAfterBillingIsReady([this, product, number](bool ready) {
    if (!IsPending(product, number)) return;
    if (!ready || !engine::RunGuarded("An order", PaidGoods::RecordOrder)) {
      LogManager::Warning(tag, "Purchase failed: {0}", product);
      return Finish(product, PurchaseResult::Failed);
    }
    StartTask(GiveUpLater(*this, product, number, PurchaseTimeout), LifeTime::App);
    _billingFacade.StartPurchase(product, "brisklet_");
  });
}

bool TessaryBillingHelper::IsPending(const std::string& productId, int number) const {
  const auto pending = _purchasesInProgress.find(productId);
  return pending != _purchasesInProgress.end() && pending->second.Number == number;
}

engine::Routine TessaryBillingHelper::GiveUpLater(engine::Ref<TessaryBillingHelper> helper,
                                                  std::string productId, int number, float seconds) {
  co_await engine::Seconds(seconds);
  if (!helper || !helper->IsPending(productId, number)) co_return;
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
    TessarySceneManager::HideLoading([onDone, result, coins = std::make_shared<HeldCoins>(std::move(coins))] {
      if (result == PurchaseResult::Unknown) ToastManager::ShowTerm("Message_PurchaseUnanswered");
      onDone(result, std::move(*coins));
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
    if (!purchase.Retry) WaitForResult(product);
    return;
  }
  // A purchase is older if the store delivers it again, or if it arrives after the game has stopped waiting.
  const bool isLate = _abandonedProducts.erase(product) > 0, isOlder = purchase.Retry || isLate;
  std::optional<HeldCoins> coins = Grant(purchase);
  if (coins) _billingFacade.ConsumePurchase(purchase.TransactionId);
  if (!isOlder)
    return Finish(product, coins ? PurchaseResult::Bought : PurchaseResult::Unknown,
                  std::move(coins).value_or(HeldCoins()));
  if (coins) HandleOlderPurchase(product, std::move(*coins));
}

// Gives the player what they bought. The result contains the purchased coins, so that the caller can animate
// them. If the goods can't be granted, returns nothing, and the store delivers the purchase again later.
std::optional<HeldCoins> TessaryBillingHelper::Grant(const BillingFacade::Purchase& purchase) {
  const auto pending = _purchasesInProgress.find(purchase.ProductId);
  const bool isAwaited = pending != _purchasesInProgress.end();
  const auto goods = isAwaited ? pending->second.Order.Goods : GoodsOf(purchase.ProductId);
  const std::string reason = isAwaited ? pending->second.Order.Reason : "Store";
  if (!goods && !GetBillingProduct(purchase.ProductId)) {  // the store doesn't list it either
    LogManager::Warning(tag, "No real purchase for {0}.", purchase.ProductId);
    return {};
  }
  if (!goods || purchase.TransactionId.empty()) {
    LogManager::Error(tag, "User has been charged however that package can not be found: {0}",
                      purchase.ProductId);
    return {};
  }
  const int coinsBefore = Coins();
  const bool isFirst = !UserIdHelper::Instance()->IsPaidUser;
  HeldCoins coins;
  if (!engine::RunGuarded(
          "A purchase", [&] { coins = GrantPurchase(purchase.TransactionId, purchase.ProductId, *goods); })) {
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

void TessaryBillingHelper::ScheduleRetry() {
  if (std::exchange(_retryAt, Now() + RetryDelay) == 0) StartTask(RetryLater(*this), LifeTime::App);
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
  const auto pending = _purchasesInProgress.find(productId);
  if (pending == _purchasesInProgress.end()) return;
  pending->second.HasGoods = true;
  const PurchaseCallback onDone = pending->second.Order.OnDone;
  onDone(PurchaseResult::Bought, std::move(coins));
}

void TessaryBillingHelper::WaitForResult(const std::string& productId) {
  const auto pending = _purchasesInProgress.find(productId);
  if (pending == _purchasesInProgress.end()) return;
  if (pending->second.HasGoods)
    return Finish(productId, PurchaseResult::Unknown);  // the goods arrived earlier
  StartTask(GiveUpLater(*this, productId, pending->second.Number, ResultTimeout), LifeTime::App);
}

void TessaryBillingHelper::PerformOnPurchaseFail(const BillingFacade::Failure& failure) {
  LogManager::Debug(tag, "Fail on productId:{0}, due to:{1}, is retry:{2}", failure.ProductId,
                    failure.Message, failure.Retry);
  const auto pending = _purchasesInProgress.find(failure.ProductId);
  const std::string reason = pending == _purchasesInProgress.end() ? "Store" : pending->second.Order.Reason;
  if (const auto product = GetBillingProduct(failure.ProductId))
    EventSender::SendPurchaseAnalyticsData(
        {.Product = *product, .CoinsBefore = Coins(), .Error = failure.Message, .TriggerReason = reason});
  if (failure.Retry) return;
  const bool isUnclear = failure.Code == BillingFacade::ErrorCode::UnknownError;
  if (_abandonedProducts.erase(failure.ProductId) == 0) {
    if (!isUnclear) return Finish(failure.ProductId, PurchaseResult::Failed);
    if (pending != _purchasesInProgress.end()) pending->second.HasUnclearError = true;
  }
  WaitForResult(failure.ProductId);
  if (!isUnclear) return;
  // An unknown error doesn't say whether the payment has succeeded. So the game asks the store to deliver
  // paid purchases, and asks again a few seconds later. It also requests the prices: if they arrive but no
  // purchase does, the game stops waiting for the purchase (see PerformInventoryResult).
  _billingFacade.RetryPurchases();
  QueryInventory();
  ScheduleRetry();
}

}  // namespace game
