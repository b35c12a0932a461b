// The player receives each paid purchase exactly once.
#include <gtest/gtest.h>

#include <cstdlib>
#include <memory>

#include "data/booster_catalogue.h"
#include "data/inventory_item_type.h"
#include "data/paid_goods.h"
#include "data/player_data.h"
#include "engine/files.h"
#include "engine/random.h"
#include "store/purchased_goods.h"
#include "store/sales_data.h"
#include "store/tessary_billing_helper.h"
#include "support/device_store.h"
#include "support/expect_failures.h"
#include "support/full_disk.h"
#include "support/killed_game.h"
#include "support/temporary_folder.h"

namespace game {
namespace {

using enum InventoryItemType;

const BundlePackage& largest = SalesData::Bundles.back();
const std::string fiveDollars = "net.quintera.brisklet.5";
constexpr int CoinsInLargest = 8000, CoinsForFiveDollars = 500;

// Errors that the store reports when a purchase has failed. After an unknown one, the player may have paid.
constexpr const char *UnknownError = "0", *Cancelled = "1", *NotAvailable = "2";

// How long the game waits for the store, in seconds, with a second to spare.
constexpr int ConnectTimeout = 11;
constexpr int PurchaseTimeout = 61;
constexpr int ResultTimeout = 6;  // after a response that doesn't say whether the purchase has succeeded
constexpr int RetryDelay = 11;    // until it asks again for goods that couldn't be stored

// A run of the game, with the player's data and the connection to the store. Without a folder, nothing is
// kept for the next run.
struct Shop {
  explicit Shop(const std::filesystem::path& folder = {})
      : Files(folder.empty() ? std::unique_ptr<engine::Files>(new engine::MemoryFiles)
                             : std::make_unique<engine::DiskFiles>(folder)),
        Data(folder.empty() ? folder : folder / "game.db") {}
  int Amount(InventoryItemType type) const { return Data.Inventory.GetItemAmount(type); }
  void Step(int frames = 5) {
    for (int i = 0; i < frames; ++i) Loop.Step(false);
  }
  void Wait(int seconds) { Step(60 * seconds); }
  // Buys a bundle. The result becomes "bought", "failed" or "unknown", and is empty until then.
  std::shared_ptr<std::string> Buy(const BundlePackage& bundle) {
    auto result = std::make_shared<std::string>();
    Billing.StartPurchase({.ProductId = bundle.BundleId,
                           .Goods = GoodsOf(bundle),
                           .OnDone = [result](PurchaseResult outcome, HeldCoins) {
                             constexpr const char* words[] = {"bought", "failed", "unknown"};
                             *result += words[int(outcome)];
                           }});
    Step();
    return result;
  }

  const std::unique_ptr<engine::Files> Files;
  engine::Loop Loop;
  PlayerData Data;
  TessaryBillingHelper Billing;
};

struct BillingTest : testing::Test {
  ~BillingTest() override { engine::ResetPerRun(); }
  support::TemporaryFolder folder;
  DeviceStore store{folder.Path() / "store"};

  // Reports that the purchase of the largest bundle has failed.
  void ReportFailure(const char* error) {
    store.Notify("NativeCallPurchaseFail", {error, "message", largest.BundleId, "False"});
  }
};

void ExpectLargestBundle(const Shop& shop, int times = 1) {
  EXPECT_EQ(shop.Amount(Coins), CoinsInLargest * times);
  for (const BoosterKind& booster : BoosterKinds())
    EXPECT_EQ(shop.Amount(booster.Type), 25 * times) << Name(booster.Type);
  // The remaining time may be too short after a simulated restart. The restart doesn't reset
  // SecondsSinceStart, so the game subtracts the time since the test program started.
  EXPECT_NEAR(shop.Data.Lives.GetUnlimitedLifeTime(), 24 * 3600 * times, 3600);
}

TEST_F(BillingTest, ABoughtBundleDeliversItsGoods) {
  Shop shop;
  EXPECT_EQ(*shop.Buy(largest), "bought");
  ExpectLargestBundle(shop);
  EXPECT_TRUE(store.UnconsumedPurchases().empty());
  EXPECT_TRUE(shop.Data.User.IsPaidUser);
  EXPECT_EQ(HighestBoughtPackageOrder(), largest.Order);
  EXPECT_EQ(*shop.Buy(SalesData::Bundles[1]), "bought");
  EXPECT_EQ(HighestBoughtPackageOrder(), largest.Order) << "the rank must never fall";
  EXPECT_EQ(TessaryBillingHelper::PriceToShow(fiveDollars), "1.99 <size=78%>€</size>");
}

TEST_F(BillingTest, APurchaseWithoutADialogIsDeliveredOnceAcrossAllRuns) {
  for (int run = 0; run < 3; ++run) {
    engine::ResetPerRun();
    DeviceStore restartedStore(folder.Path() / "store");
    store.Pay("old", fiveDollars);  // the store has forgotten that the purchase was consumed
    Shop shop(folder.Path());
    if (run == 2) shop.Data.Resets.WipeAll();
    shop.Billing.Init();
    shop.Step();
    EXPECT_EQ(shop.Amount(Coins), run == 2 ? 0 : CoinsForFiveDollars);
    EXPECT_EQ(TessaryBillingHelper::RetryAppliedWithoutAnyAction, run == 0);
    EXPECT_TRUE(restartedStore.UnconsumedPurchases().empty());
  }
}

// The game is killed or reinstalled after the payment, and then receives the goods. If it was only killed,
// the goods belong to the account that ordered them. If it was reinstalled, the player may have a new
// account, so the goods can be transferred to their old one.
TEST_F(BillingTest, GoodsStayWithTheAccountThatHasOrderedThem) {
  for (const bool isNew : {false, true}) {
    DeviceStore silent(folder.Path() / "store");
    silent.DeliversPurchases = false;
    const std::filesystem::path files = folder.Path() / "game";
    std::filesystem::create_directory(files);
    *Shop(files).Buy(largest);
    engine::ResetPerRun();
    if (isNew) std::filesystem::remove_all(files), std::filesystem::create_directory(files);
    DeviceStore restartedStore(folder.Path() / "store");
    Shop shop(files);
    shop.Billing.Init();
    shop.Step();
    EXPECT_EQ(shop.Amount(Coins), CoinsInLargest);
    PaidGoods::Confirm(PaidGoods::Unconfirmed());
    EXPECT_EQ(PaidGoods::FindTransferable(true).empty(), !isNew);
  }
}

TEST_F(BillingTest, EveryDialogGetsTheResultOfItsPurchase) {
  Shop shop;
  store.CanConnect = false;
  EXPECT_EQ(*shop.Buy(largest), "failed");
  store.CanConnect = true, store.DeliversPurchases = false;
  const auto first = shop.Buy(largest);
  EXPECT_TRUE(TessaryBillingHelper::PurchaseInProgress());
  EXPECT_EQ(*shop.Buy(largest), "unknown") << "another purchase is already pending";
  EXPECT_EQ(*first, "");
  store.DeliverPurchase("older", largest.BundleId, true);
  shop.Step();
  EXPECT_EQ(*first, "bought");
  store.DeliverPurchase("older", largest.BundleId, true);
  store.DeliverPurchase("transaction1", largest.BundleId, false);
  shop.Step();
  EXPECT_EQ(*first, "boughtbought") << "both purchases were paid";
  ExpectLargestBundle(shop, 2);
  const auto cancelled = shop.Buy(largest);
  ReportFailure(Cancelled);
  EXPECT_EQ(*cancelled, "failed");
  EXPECT_FALSE(TessaryBillingHelper::PurchaseInProgress());
}

// If the store delivers an older purchase of the same product, the pending purchase counts as successful. Its
// own failure is then ignored.
TEST_F(BillingTest, NoFailureIsReportedOnceThePlayerHasTheGoods) {
  Shop shop;
  shop.Billing.Init();
  store.IsSilent = true;
  const auto result = shop.Buy(largest);
  store.DeliverPurchase("older", largest.BundleId, true);
  shop.Step();
  ReportFailure(UnknownError);
  EXPECT_EQ(*result, "bought");
  ExpectLargestBundle(shop);
}

TEST_F(BillingTest, TheNextPurchaseCanStartOnceThePlayerHasTheGoods) {
  Shop shop;
  shop.Billing.Init();
  store.IsSilent = true;
  const auto first = shop.Buy(largest);
  store.DeliverPurchase("older", largest.BundleId, true);
  shop.Step();
  const auto second = shop.Buy(largest);
  EXPECT_EQ(*second, "") << "the first purchase is over for the player";
  shop.Wait(PurchaseTimeout);
  EXPECT_EQ(*first + " " + *second, "bought unknown");
  ExpectLargestBundle(shop);
}

TEST_F(BillingTest, ALateResponseDoesNotEndTheNextPurchase) {
  Shop shop;
  const auto refuse = [&] {
    ReportFailure(Cancelled);
    shop.Step();
  };
  shop.Billing.Init();
  store.IsSilent = true;
  shop.Buy(largest);
  shop.Wait(PurchaseTimeout);
  const auto second = shop.Buy(largest);
  refuse();
  EXPECT_EQ(*second, "") << "the response belongs to the first purchase";
  refuse();
  EXPECT_EQ(*second, "failed");
}

// The store may deliver a purchase again although the player already has the goods.
TEST_F(BillingTest, ARepeatedDeliveryDoesNotEndTheNextPurchase) {
  Shop shop;
  shop.Billing.Init();
  store.IsSilent = true;
  const auto first = shop.Buy(largest);
  store.DeliverPurchase("repeated", largest.BundleId, false);
  shop.Step();
  const auto second = shop.Buy(largest);
  store.DeliverPurchase("repeated", largest.BundleId, false);
  shop.Step();
  EXPECT_EQ(*first + " " + *second, "bought ");
  shop.Wait(ResultTimeout);
  EXPECT_EQ(*second, "unknown");
}

// If the store doesn't respond, the purchase fails after a few seconds, and the next purchase connects again.
TEST_F(BillingTest, AStoreThatDidntRespondIsAskedAgain) {
  Shop shop;
  store.IsSilent = true;
  const auto result = shop.Buy(largest);
  shop.Wait(ConnectTimeout);
  EXPECT_EQ(*result, "failed");
  store.IsSilent = false;
  EXPECT_EQ(*shop.Buy(largest), "bought");
}

TEST_F(BillingTest, NoFailureIsReportedIfThePlayerHasPaid) {
  Shop shop;
  store.DeliversPurchases = false;
  const auto result = shop.Buy(largest);
  ReportFailure(UnknownError);
  shop.Wait(ResultTimeout);
  EXPECT_EQ(*result, "bought");
  ExpectLargestBundle(shop);
}

TEST_F(BillingTest, APaymentThatWasUnclearAtFirstIsStillDelivered) {
  Shop shop;
  shop.Billing.Init();
  store.IsSilent = true;
  const auto result = shop.Buy(largest);
  ReportFailure(UnknownError);
  shop.Wait(ResultTimeout);
  EXPECT_EQ(*result, "unknown");
  store.Pay("slow", largest.BundleId);
  store.IsSilent = false;
  shop.Wait(ResultTimeout);
  ExpectLargestBundle(shop);
}

TEST_F(BillingTest, AnErrorAfterALateDeliveryBelongsToTheNextPurchase) {
  Shop shop;
  shop.Billing.Init();
  store.IsSilent = true;
  shop.Buy(largest);
  shop.Wait(PurchaseTimeout);
  store.DeliverPurchase("late", largest.BundleId, true);
  shop.Step();
  const auto second = shop.Buy(largest);
  ReportFailure(Cancelled);
  EXPECT_EQ(*second, "failed");
}

// The store may deliver a purchase twice: when the player returns from the store's window, and as the
// response to the purchase.
TEST_F(BillingTest, APurchaseThatIsDeliveredTwiceIsReportedOnce) {
  Shop shop;
  shop.Billing.Init();
  store.IsSilent = true;
  const auto result = shop.Buy(largest);
  for (const bool retry : {true, false}) {
    store.DeliverPurchase("twice", largest.BundleId, retry);
    shop.Step();
  }
  EXPECT_EQ(*result, "bought");
  EXPECT_FALSE(TessaryBillingHelper::PurchaseInProgress());
}

// After an unknown error, the payment may still have succeeded. The game then waits for the goods, but only
// briefly.
TEST_F(BillingTest, TheResultIsReportedSoonEvenIfItIsUnclear) {
  Shop shop;
  shop.Billing.Init();
  using Case = std::tuple<const char*, int, const char*>;
  for (const auto& [error, seconds, outcome] :
       {Case{UnknownError, 2, "unknown"}, {Cancelled, 0, "failed"}, {NotAvailable, 0, "failed"}}) {
    SCOPED_TRACE(error);
    store.IsSilent = true;  // as long as its window is open
    const auto result = shop.Buy(largest);
    store.IsSilent = false;
    ReportFailure(error);
    shop.Wait(seconds);
    EXPECT_EQ(*result, outcome);
  }
}

// Does something at random that a player or an unreliable store might do. Adds the results of purchases to
// `results`.
void TakeRandomStep(engine::Random& chance, DeviceStore& store, Shop& shop,
                    std::vector<std::shared_ptr<std::string>>& results) {
  const auto paid = store.UnconsumedPurchases();
  const auto deliverAll = [&] {
    for (const auto& [id, product] : paid) store.DeliverPurchase(id, product, chance.Range(0, 2) == 0);
  };
  const auto reportFailure = [&] {
    const std::string error = paid.empty() ? std::to_string(chance.Range(0, 3)) : UnknownError;
    store.Notify("NativeCallPurchaseFail", {error, "", largest.BundleId, "False"});
  };
  switch (chance.Range(0, 5)) {
    case 0:
      return results.push_back(shop.Buy(largest));
    case 1:
      return shop.Billing.RequestPaidPurchases();
    case 2:
      return deliverAll();
    case 3:
      return reportFailure();
    default:
      return shop.Step(chance.Range(1, 60 * 20));
  }
}

// The store responds late, twice, never, or only after the game has been restarted. It also forgets which
// purchases were consumed.
TEST_F(BillingTest, EvenWithAnUnreliableStoreEveryOrderEndsAndNothingPaidIsLost) {
  for (uint64_t day = 0; day < 30 && !HasFailure(); ++day) {
    SCOPED_TRACE(day);
    engine::Random chance(day);
    const support::TemporaryFolder game;
    constexpr int lastRun = 3;
    for (int run = 0; run <= lastRun; ++run) {
      engine::ResetPerRun();
      DeviceStore unreliable(game.Path() / "store");
      Shop shop(game.Path());
      std::vector<std::shared_ptr<std::string>> results;
      for (int step = 0; step < 12; ++step) {
        unreliable.IsSilent = run < lastRun && chance.Range(0, 3) == 0;
        unreliable.DeliversPurchases = chance.Range(0, 2) == 0;
        TakeRandomStep(chance, unreliable, shop, results);
      }
      if (run < lastRun && chance.Range(0, 2) == 0) continue;  // the game is killed
      shop.Wait(ConnectTimeout + PurchaseTimeout);
      for (const auto& result : results) EXPECT_NE(*result, "");
      if (run < lastRun) continue;
      unreliable.IsSilent = false;
      shop.Billing.RequestPaidPurchases();
      shop.Step();
      EXPECT_TRUE(unreliable.UnconsumedPurchases().empty());
      EXPECT_EQ(shop.Amount(Coins), unreliable.Payments() * CoinsInLargest);
    }
  }
}

// The goods arrive after the game has stopped waiting, or after the store has stopped listing the product.
TEST_F(BillingTest, PaidGoodsAreGivenEvenIfTheyArriveLate) {
  Shop shop;
  store.DeliversPurchases = false;
  const auto result = shop.Buy(largest);
  shop.Wait(PurchaseTimeout - 2);
  EXPECT_EQ(*result, "");
  shop.Wait(2);
  EXPECT_EQ(*result, "unknown") << "the payment may still succeed";
  EXPECT_FALSE(TessaryBillingHelper::PurchaseInProgress());
  store.DeliverPurchase("transaction1", largest.BundleId, false);
  shop.Step();
  ExpectLargestBundle(shop);
  EXPECT_TRUE(*TessaryBillingHelper::RetryAppliedWithoutAnyAction) << "the map must inform the player";
  EXPECT_EQ(*result, "unknown");

  store.Notify("NativeCallQueryInventoryResult", {"True", "p", "EUR", "net.quintera.brisklet.1", "1"});
  store.Pay("old", fiveDollars);
  store.DeliverPurchase("old", fiveDollars, true);
  shop.Step();
  EXPECT_EQ(shop.Amount(Coins), CoinsInLargest + CoinsForFiveDollars);
}

TEST_F(BillingTest, OnlyPurchasesWhoseGoodsWereGivenAreConsumed) {
  support::ExpectFailures(5);
  support::FullDisk disk;
  Shop shop(folder.Path());
  disk.IsFull = true;
  EXPECT_EQ(*shop.Buy(largest), "failed");
  EXPECT_EQ(TessaryBillingHelper::PriceToShow(fiveDollars), "1.99 <size=78%>€</size>");
  EXPECT_TRUE(store.UnconsumedPurchases().empty()) << "goods that can't be stored must not be paid";
  disk.IsFull = false;
  store.OnPaid = [&] { disk.IsFull = true; };
  EXPECT_EQ(*shop.Buy(largest), "unknown") << "the payment has succeeded";
  EXPECT_EQ(shop.Amount(Coins), 0);
  EXPECT_EQ(store.UnconsumedPurchases().size(), 1u);
  shop.Wait(RetryDelay);
  EXPECT_EQ(store.UnconsumedPurchases().size(), 1u) << "the disk is still full";
  disk.IsFull = false;
  shop.Wait(RetryDelay);
  ExpectLargestBundle(shop);
  disk.IsFull = true;
  EXPECT_EQ(*shop.Buy(largest), "failed") << "this also applies to players who have bought before";
  EXPECT_TRUE(store.UnconsumedPurchases().empty());
  disk.IsFull = false;
  for (const char* unknown : {"net.quintera.brisklet.7", "somebody.else"}) {
    store.Pay("unknown", unknown);
    store.DeliverPurchase("unknown", unknown, true);
  }
  shop.Wait(RetryDelay);
  ExpectLargestBundle(shop);
  EXPECT_EQ(store.UnconsumedPurchases().size(), 1u);
}

TEST_F(BillingTest, DamagedMessagesFromTheStoreAreIgnored) {
  support::ExpectFailures(3);
  Shop shop;
  shop.Billing.Init();
  const auto deliver = [](const char* receiver, const char* message) {
    BillingProxy::Deliver(BillingProxy::Name, receiver, message);
  };
  deliver("NativeCallPurchaseSuccess", "§");
  deliver("NativeCallPurchaseSuccess", "");
  deliver("NativeCallInitializeResult", "VHJ1ZQ==");  // "True" in Base64, without an error message
  deliver("Unknown", "");
  BillingProxy::Deliver("BillingProxy-2", "NativeCallPurchaseSuccess", "§");
  store.Notify("NativeCallQueryInventoryResult",
               {"True", "p", "EUR", fiveDollars, "7", "P", "EUR", "x", "8"});
  EXPECT_EQ(shop.Billing.GetBillingProduct(fiveDollars)->Price, "1.99");
  store.Notify("NativeCallQueryInventoryResult", {" TRUE", "p", "EUR", fiveDollars, "7", "p", "EUR"});
  EXPECT_EQ(shop.Billing.GetBillingProduct(fiveDollars)->Price, "7");
  EXPECT_FALSE(shop.Billing.GetBillingProduct("net.quintera.brisklet.1")) << "the store doesn't list it";
}

// The released game isn't connected to a store yet, so nothing can be bought.
TEST(BillingWithoutAStore, FailsImmediately) {
  Shop shop;
  EXPECT_EQ(*shop.Buy(largest), "failed");
  EXPECT_EQ(shop.Amount(Coins), 0);
  EXPECT_EQ(TessaryBillingHelper::PriceToShow(fiveDollars), "<size=78%>$</size> 4.99");
}

TEST(BillingWithoutAStore, WorksInTrialsWithASimulatedStore) {
  BillingFacade::Simulated = true;
  Shop shop;
  const auto result = shop.Buy(largest);
  shop.Wait(8);  // the simulated store takes a few seconds for each response
  EXPECT_EQ(*result, "bought");
  ExpectLargestBundle(shop);
  engine::ResetPerRun();
}

// --- The game is killed during a purchase ---

void BuyUntilKilled(const std::filesystem::path& folder, const std::function<void(int)>& report) {
  DeviceStore store(folder / "store");
  Shop shop(folder);
  store.OnPaid = [report] { report(1); };
  shop.Buy(largest);
  for (;;) shop.Step();
}

TEST(Billing, GivesTheGoodsOnceNoMatterWhenTheGameIsKilled) {
  engine::Random moments(5);
  const int kills = std::getenv("BRISKLET_LONG") ? 200 : 5;
  int delivered = 0, consumed = 0;
  for (int i = 0; i < kills && !testing::Test::HasFailure(); ++i) {
    const support::TemporaryFolder folder;
    ASSERT_TRUE(support::RunAndKillGame([&](const auto& report) { BuyUntilKilled(folder.Path(), report); },
                                        i == 0 ? 0 : moments.Range(0, 20'000)));
    DeviceStore store(folder.Path() / "store");
    consumed += store.UnconsumedPurchases().empty();
    Shop shop(folder.Path());
    delivered += shop.Amount(Coins) > 0;
    for (int start = 0; start < 2; ++start) {
      shop.Billing.Init();
      shop.Step();
    }
    ExpectLargestBundle(shop);
    EXPECT_TRUE(store.UnconsumedPurchases().empty());
    engine::ResetPerRun();
  }
  std::printf("%d kills: %d times the goods had been given, %d times consumed\n", kills, delivered, consumed);
}

}  // namespace
}  // namespace game
