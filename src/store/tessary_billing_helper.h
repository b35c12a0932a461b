// Real-money purchases in the device's app store.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "data/held_coins.h"
#include "data/reward.h"
#include "engine/object.h"
#include "engine/per_run.h"
#include "engine/routine.h"
#include "engine/signal.h"
#include "store/billing_facade.h"

namespace game {

// Result of a purchase, reported to the dialog that is waiting for it. `Unknown`: the payment may still
// succeed. If the store delivers the purchase later, the player gets the goods then.
enum class PurchaseResult { Bought, Failed, Unknown };

// Gives the player the goods of each paid purchase exactly once. The goods and the store's id of the purchase
// are stored together. Only then is the purchase consumed in the store. Until then, the store delivers the
// purchase again whenever the game asks for paid purchases: at each launch, when the game returns to the
// foreground, and soon after an error. The player gets the goods even if no dialog is waiting for the
// purchase.
class TessaryBillingHelper : public engine::Object, public engine::SingleInstance<TessaryBillingHelper> {
 public:
  TessaryBillingHelper();

  // Connects to the store and requests its prices. If the store is already connected, only requests the
  // prices. Called at launch by SalesData::RefreshFromBackend.
  void Init();
  // Called when the player returns to the game. Asks the store for purchases that have been paid for in the
  // meantime, for example at a kiosk or with a code. Reconnects if the store hasn't responded yet.
  void RequestPaidPurchases();
  // Calls `action` with true once the store has sent its prices. If the store can't be reached, calls it with
  // false, possibly after a few seconds.
  void ExecuteAfterBillingIsReady(std::function<void(bool ready)> action);

  // Called when the player has received the purchased goods, when the purchase has failed, or when the game
  // has stopped waiting for the result. Called twice if the store first delivers an older purchase of the
  // same product. `coins`: the purchased coins, which can then fly to the coin counter. The dialog that
  // started the purchase may be gone by then, so callbacks should capture it as a Ref.
  using PurchaseCallback = std::function<void(PurchaseResult result, HeldCoins coins)>;
  // Order for a product from the app store.
  struct Order {
    std::string ProductId;
    Rewards Goods;
    std::string Reason = "Store";  // why the shop was open (see BuyCoinsDialog)
    PurchaseCallback OnDone;
  };
  void StartPurchase(Order order);
  // Starts a purchase, and shows a loading screen until it ends. If the store doesn't respond, shows a
  // message. `OnDone` is called when the loading screen has disappeared.
  void PurchaseBehindLoadingScreen(Order order);
  // Whether a purchase is waiting for its result.
  static bool PurchaseInProgress() { return Instance() && !Instance()->_purchasesInProgress.empty(); }
  // Whether an earlier purchase was delivered while no dialog was waiting for it. The map then informs the
  // player.
  static inline engine::PerRun<bool> RetryAppliedWithoutAnyAction{false};
  // Raised each time the store has sent its prices, even if none has changed.
  engine::Signal<> PricesReceived;

  // --- Prices ---

  // Requests the prices from the store, unless they are already known.
  static void RequestPrices();
  // Returns the product as listed by the store. Until the store has responded, returns it with a default
  // price. Returns nothing if the product isn't sold.
  std::optional<BillingProduct> GetBillingProduct(std::string_view productId) const;
  // Returns the price as shown to players, with the currency in smaller letters than the number.
  static std::string CreatePriceText(const BillingProduct& product);
  // Stores the prices of these products, so that later runs can show them before the store has responded.
  static void CachePrices(const std::vector<BillingProduct>& products);
  // Returns the last stored price, or nothing if the store has never listed the product.
  static std::optional<std::string> GetCachedCostText(std::string_view identifier);
  // Returns the price to show to the player: the last one from the store, or the default.
  static std::string PriceToShow(std::string_view productId);

 private:
  void QueryInventory();
  void PerformOnInitializeResult(bool success, const std::string& errorMessage);
  void PerformInventoryResult(bool success, const std::vector<BillingProduct>& products);
  void PerformOnPurchaseFail(const BillingFacade::Failure& failure);
  void RequestUnclearResult();
  std::optional<Rewards> FindGoods(const BillingFacade::Purchase& purchase);
  static engine::Routine DoAfterPurchase(engine::Ref<TessaryBillingHelper> helper,
                                         BillingFacade::Purchase purchase);
  void HandlePurchase(const BillingFacade::Purchase& purchase);
  std::optional<HeldCoins> Grant(const BillingFacade::Purchase& purchase);
  void ScheduleRetry();
  static engine::Routine RetryLater(engine::Ref<TessaryBillingHelper> helper);
  // Stops waiting for the result of a purchase after `seconds`, in case the store doesn't respond.
  static engine::Routine GiveUpLater(engine::Ref<TessaryBillingHelper> helper, std::string productId,
                                     int orderNumber, float seconds);
  void GiveUp(const std::string& productId);
  // Called when a response didn't contain the result of the pending purchase. Waits a few seconds for another
  // response, because the result arrives soon or never.
  void WaitForResult(const std::string& productId);
  // Reports the result to the dialog that waits for the product, if there is one.
  void Finish(const std::string& productId, PurchaseResult result, HeldCoins coins = {});
  void HandleOlderPurchase(const std::string& productId, HeldCoins coins);
  static engine::Routine WaitUntilReady(engine::Ref<TessaryBillingHelper> helper,
                                        std::function<void(bool)> action);

  BillingFacade _billingFacade;
  struct PendingPurchase {
    TessaryBillingHelper::Order Order;
    int OrderNumber;               // distinguishes this order from a later one for the same product
    bool HasUnclearError = false;  // an error that doesn't say whether the player has paid
    bool HasGoods = false;         // the player already has the goods, from an older purchase
  };
  PendingPurchase* FindPending(const std::string& productId);  // null if there is none
  bool IsPending(const std::string& productId, int orderNumber);
  // Returns why the shop was open when the player ordered the product.
  std::string TriggerReason(const std::string& productId);
  std::map<std::string, PendingPurchase> _purchasesInProgress;  // by product
  std::set<std::string> _abandonedProducts;  // products whose last purchase may still get a response
  int _lastOrderNumber = 0;
  std::vector<BillingProduct> _products;
  bool IsConnecting() const;
  // `_connectingUntil`: when to stop waiting for a connection. `_retryAt`: when to ask the store again for
  // purchases that the player has already paid for. Both in seconds of game time; 0 if there is nothing to
  // wait for.
  double _connectingUntil = 0, _retryAt = 0;
  bool _billingIsReady = false;  // whether the store has sent its prices
  bool _isConnected = false;     // whether the connection to the store has been established
};

}  // namespace game
