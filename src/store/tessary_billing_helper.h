// Purchases for money.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/reward.h"
#include "engine/object.h"
#include "engine/per_run.h"
#include "engine/routine.h"
#include "store/billing_facade.h"

namespace game {

// Whatever was paid is given once: its goods and the store's number of the purchase are stored together, and
// only then the store is told to forget about it. Until it has, it hands the purchase over again at each
// start, with a dialog that waits for it or without.
class TessaryBillingHelper : public engine::Object, public engine::SingleInstance<TessaryBillingHelper> {
 public:
  TessaryBillingHelper();

  // Connects to the store and asks for its prices; later calls only ask for the prices.
  void Init();
  // Runs the action once the store has told its prices (true), or when it can't be reached.
  void ExecuteAfterBillingIsReady(std::function<void(bool ready)> action);

  // Lets the player buy a product, which gives these goods. `ended` is called once the player has them, or
  // when nothing came of it. It may outlive who asked: a dialog belongs into it as a Ref.
  using Ended = std::function<void(bool bought)>;
  void StartPurchase(const std::string& productId, Rewards goods, Ended ended);
  // The same from a shop: the player waits behind the loading screen.
  void PurchaseBehindLoadingScreen(const std::string& productId, Rewards goods, Ended ended);
  // One waits for its result.
  static bool PurchaseInProgress() { return Instance() && !Instance()->_purchasesInProgress.empty(); }
  // An earlier one has arrived while nobody waited for it; the map tells the player.
  static inline engine::PerRun<bool> RetryAppliedWithoutAnyAction{false};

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
  struct Waiting {
    Rewards Goods;
    Ended End;
  };

  void QueryInventory();
  void PerformOnInitializeResult(bool result, const std::string& errorMessage);
  void PerformInventoryResult(bool result, const std::vector<BillingProduct>& products);
  void PerformOnPurchaseFail(const BillingFacade::Failure& failure);
  static engine::Routine DoAfterPurchase(engine::Ref<TessaryBillingHelper> helper,
                                         BillingFacade::Purchase purchase);
  void Apply(const BillingFacade::Purchase& purchase);
  bool Give(const BillingFacade::Purchase& purchase);
  // Tells who waits for the product, if anybody.
  void End(const std::string& productId, bool bought, bool retry);
  static engine::Routine WaitUntilReady(engine::Ref<TessaryBillingHelper> helper,
                                        std::function<void(bool)> action);

  BillingFacade _billingFacade;
  std::map<std::string, Waiting> _purchasesInProgress;  // by product
  std::vector<BillingProduct> _products;
  bool _billingIsReady = false, _firstInit = false, _initInProgress = false;
};

}  // namespace game
