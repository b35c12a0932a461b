// Purchases for money.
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

// How a purchase has ended for who waits for it. While it is unanswered, money may be on its way: what the
// store hands over later is given all the same.
enum class PurchaseEnd { Bought, Failed, Unanswered };

// Whatever was paid is given once: its goods and the store's number of the purchase are stored together, and
// only then the store is told to forget about it. Until it has, it hands the purchase over again whenever it
// is asked: at each start and return of the player, and in between when there was no room for the goods or
// its answer was unclear. A dialog may wait for it or not.
class TessaryBillingHelper : public engine::Object, public engine::SingleInstance<TessaryBillingHelper> {
 public:
  TessaryBillingHelper();

  // Connects to the store and asks for its prices; later calls only ask for the prices.
  void Init();
  // The player is back: he may have paid elsewhere meanwhile, at a kiosk or with a code. Connects anew to a
  // store that was silent.
  void AskForPaid();
  // Runs the action once the store has told its prices (true), or when it can't be reached, which takes some
  // seconds to find out.
  void ExecuteAfterBillingIsReady(std::function<void(bool ready)> action);

  // What the player buys, and why the shop was open for reports. `End` is called once the player has the
  // goods, whose coins it may let fly, or when nothing came of it, at the latest after a minute. It may
  // outlive who asked: a dialog belongs into it as a Ref.
  using Ended = std::function<void(PurchaseEnd end, HeldCoins coins)>;
  struct Order {
    std::string ProductId;
    Rewards Goods;
    std::string Reason = "Store";  // see BuyCoinsDialog
    Ended End;
  };
  void StartPurchase(Order order);
  // The same from a shop: the player waits behind the loading screen, and hears the end when it has gone.
  // That the store hasn't answered is told him here.
  void PurchaseBehindLoadingScreen(Order order);
  // One waits for its result.
  static bool PurchaseInProgress() { return Instance() && !Instance()->_purchasesInProgress.empty(); }
  // An earlier one has arrived while nobody waited for it; the map tells the player.
  static inline engine::PerRun<bool> RetryAppliedWithoutAnyAction{false};
  // The player has got what was paid: shops offer what suits that.
  engine::Signal<> PurchaseGiven;
  // The store has told its prices.
  engine::Signal<> PricesTold;

  // --- Prices as players read them, with the currency smaller than the number ---

  // What the store lists; before it has answered, what the shop assumes. None for a product that isn't sold.
  std::optional<BillingProduct> GetBillingProduct(std::string_view productId) const;
  static std::string CreatePriceText(const BillingProduct& product);
  // Keeps the prices of all these products, so that later runs can show them before the store answers.
  static void CachePrices(const std::vector<BillingProduct>& products);
  // The price that was kept last; none for a product that the store never listed.
  static std::optional<std::string> GetCachedCostText(std::string_view identifier);
  // What players are shown: the price that the store told last, or the usual one.
  static std::string PriceToShow(std::string_view productId);

 private:
  void QueryInventory();
  void PerformOnInitializeResult(bool result, const std::string& errorMessage);
  void PerformInventoryResult(bool result, const std::vector<BillingProduct>& products);
  void PerformOnPurchaseFail(const BillingFacade::Failure& failure);
  static engine::Routine DoAfterPurchase(engine::Ref<TessaryBillingHelper> helper,
                                         BillingFacade::Purchase purchase);
  void Apply(const BillingFacade::Purchase& purchase);
  std::optional<HeldCoins> Give(const BillingFacade::Purchase& purchase);
  void AskAgain();
  static engine::Routine AskAgainLater(engine::Ref<TessaryBillingHelper> helper);
  // A store that doesn't answer keeps nobody waiting for ever.
  static engine::Routine GiveUpLater(engine::Ref<TessaryBillingHelper> helper, std::string productId,
                                     int number, float seconds);
  void GiveUp(const std::string& productId);
  // An answer didn't tell how the purchase that is waited for has ended: that follows at once, or never.
  void WaitForOwnAnswer(const std::string& productId);
  // Tells who waits for the product, if anybody.
  void End(const std::string& productId, PurchaseEnd end, HeldCoins coins = {});
  void GoodsOfOlder(const std::string& productId, HeldCoins coins);
  static engine::Routine WaitUntilReady(engine::Ref<TessaryBillingHelper> helper,
                                        std::function<void(bool)> action);

  BillingFacade _billingFacade;
  struct Waiting {
    TessaryBillingHelper::Order Order;
    int Number;
    bool IsAnswered = false;  // by an error that tells nothing of the payment
    bool HasGoods = false;    // of a purchase that was handed over meanwhile
  };
  bool IsWaiting(const std::string& productId, int number) const;
  std::map<std::string, Waiting> _purchasesInProgress;  // by product
  std::set<std::string> _givenUp;                       // products whose last purchase may still be answered
  int _purchases = 0;
  std::vector<BillingProduct> _products;
  bool IsConnecting() const;
  // In game time; 0 when it isn't so.
  double _connectingUntil = 0, _asksAgainAt = 0;
  bool _billingIsReady = false, _firstInit = false;
};

}  // namespace game
