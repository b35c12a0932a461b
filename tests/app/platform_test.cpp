// Runs the game with fake versions of a phone's native SDKs, which are passed in as a Platform. Each SDK
// calls back on a thread of its own.
#include "app/platform.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "adverts/advertising_manager.h"
#include "analytics/conversion_data_service.h"
#include "analytics/event_sender.h"
#include "app/game_run.h"
#include "app/simulated_platform.h"
#include "data/inventory_item_type.h"
#include "data/transaction.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "shell/addresses.h"
#include "support/expect_failures.h"
#include "support/open_game.h"

namespace game {
namespace {

// Sends a response from another thread, and waits for that thread to end. The game receives the response in
// the next frame.
void Respond(std::function<void()> callback) {
  std::thread([&] { engine::Loop::RunOnMainThread(std::move(callback)); }).join();
}

struct PhoneAdverts : AdService {
  void Start(const std::string&) override { Respond(AdMediationAgent::OnInitialised); }
  void Load(AdKind kind, const std::string&) override {
    Respond([this, kind] {
      _ready = true;
      AdMediationAgent::OnLoaded(kind);
    });
  }
  bool IsReady(AdKind) const override { return _ready; }
  void Show(AdKind kind) override {
    if (kind == AdKind::Rewarded) Respond(AdMediationAgent::OnReward);
    Respond([kind] { AdMediationAgent::OnHidden(kind); });
  }
  void ShowBanner(const std::string&, bool) override {}
  void SetUserId(const std::string&) override {}

 private:
  bool _ready = false;
};

struct PhoneStore : BillingLibrary {
  static constexpr const char* OrderId = "order 1";
  void Call(std::string_view method, const std::vector<std::string>& arguments) override {
    if (method == "initializeBilling") return SendResult("NativeCallInitializeResult", {"True", {}});
    if (method == "consumePurchase") Consumed += arguments[0];
    if (method != "queryInventory" && method != "startPurchase") return;
    const auto fields = StringHelper::ToObjectsFromStringRepresentation(arguments[0]);
    if (method == "startPurchase")
      return SendResult("NativeCallPurchaseSuccess", {OrderId, fields[0], "", "{}", "", "False"});
    StringHelper::Fields prices = {"True"};
    for (const auto& product : fields) prices.insert(prices.end(), {"p", "EUR", product, "1.99"});
    SendResult("NativeCallQueryInventoryResult", prices);
  }
  static void SendResult(std::string_view receiver, const StringHelper::Fields& fields) {
    Respond([receiver, message = StringHelper::ToStringRepresentation(fields)] {
      BillingProxy::Deliver(BillingProxy::Name, receiver, message);
    });
  }
  std::string Consumed;
};

struct PhoneFacebook : FacebookSdk {
  static constexpr const char* UserId = "9001";
  void SignIn(std::vector<std::string>, TokenCallback done) override {
    Respond([done] { done(FacebookToken{"secret", UserId}); });
  }
  void Refresh(const FacebookToken& token, TokenCallback done) override {
    Respond([=] { done(token); });
  }
  void Send(FacebookRequest, std::function<void(const FacebookResponse&)> done) override {
    Respond([done] { done({}); });
  }
};

struct PhoneAnalytics : AnalyticsFacade {
  void SendEvent(const std::string& n, std::optional<int>, std::optional<int>, const std::string&,
                 const std::string&, const std::string&, const std::string& data) override {
    SentEvents += n + data;
  }
  void ResetApplicationUserId() override { ++ResetCount; }
  void ClearData() override { ++WipeCount; }
  std::string SentEvents;
  int ResetCount = 0, WipeCount = 0;
};

void SendToPhoneService(std::string_view service, std::string_view event, const Parameters&) {
  if (service == "Conversion" && event == "start")
    Respond([] { ConversionDataService::HandleReceiveConversionData(R"({"af_status": "Non-organic"})"); });
}

// Counts the scheduled notifications, and reports a phone's model. All other services keep their defaults.
struct PhoneDevice : EditorTessaryNativeTools {
  static constexpr const char* Model = "Phone 7";
  explicit PhoneDevice(int& notificationCount) : NotificationCount(notificationCount) {}
  DeviceNames Names() const override { return {Model, "Android", "Android 14"}; }
  void CreateLocalNotification(const LocalNotification&) override { ++NotificationCount; }
  int& NotificationCount;
};

// A run of the whole game on a phone. Each function below uses one of the SDKs.
struct PhoneRun {
  PhoneRun() {
    for (const char* service : {"Adverts", "Analytics", "Conversion", "Facebook"}) SetKey(service, "a key");
    SetAddress("Facebook", "https://game.example/");
  }
  void Step(int frames) {
    for (int i = 0; i < frames; ++i) Loop.Step(false);
  }

  void WatchAdvert() {
    bool seen = false;
    EXPECT_TRUE(AdvertisingManager::ShowRewardedVideoButtonClicked("coins", [&](bool all) { seen = all; }));
    Step(1);
    EXPECT_TRUE(seen);
    EXPECT_EQ(Loop.PausedStepsLeft, 0) << "the game must continue after the advert";
  }
  void BuyCoins() {
    const auto coins = [&] { return Game.Data->Inventory.GetItemAmount(InventoryItemType::Coins); };
    const int before = coins();
    Game.Purchases.StartPurchase({.ProductId = "net.quintera.brisklet.5",
                                  .Goods = {{InventoryItemType::Coins, 1000}},
                                  .OnDone = [](PurchaseResult, HeldCoins) {}});
    Step(5);
    EXPECT_EQ(coins(), before + 1000);
    EXPECT_EQ(Store->Consumed, PhoneStore::OrderId);
  }
  void LogInToFacebook() {
    Game.Facebook.LogIn({}, [](bool cancelled) { EXPECT_FALSE(cancelled); });
    Step(1);
    EXPECT_EQ(Game.Facebook.CurrentAccessToken().value_or(FacebookToken()).UserId, PhoneFacebook::UserId);
  }
  // Notifications are scheduled when the game goes to the background.
  void ScheduleNotifications() {
    Loop.Pause(true);
    EXPECT_GT(NotificationCount, 0);
  }
  void QuitAndSendEvents() {
    Loop.Quit();
    for (const char* expected : {"PurchaseSuccess", PhoneDevice::Model})
      EXPECT_NE(Analytics->SentEvents.find(expected), std::string::npos) << Analytics->SentEvents;
  }

  std::shared_ptr<PhoneStore> Store = std::make_shared<PhoneStore>();
  std::shared_ptr<PhoneAnalytics> Analytics = std::make_shared<PhoneAnalytics>();
  int NotificationCount = 0;
  engine::MemoryFiles Files;
  engine::FakeHttp Network;
  engine::Loop Loop;
  GameRun Game{{.Adverts = std::make_shared<PhoneAdverts>(),
                .Store = Store,
                .Facebook = std::make_shared<PhoneFacebook>(),
                .Analytics = Analytics,
                .Services = SendToPhoneService,
                .Device = [this] { return std::make_unique<PhoneDevice>(NotificationCount); }}};
};

TEST(Platform, WorksInEachRunOfAProcess) {
  for (const char* name : {"first run", "second run"}) {
    SCOPED_TRACE(name);
    PhoneRun run;
    ASSERT_TRUE(support::OpenGame(run.Loop));
    EXPECT_EQ((*ConversionDataService::LastConversionData)->af_status, "Non-organic");
    run.WatchAdvert();
    run.BuyCoins();
    run.LogInToFacebook();
    run.ScheduleNotifications();
    run.QuitAndSendEvents();
  }
}

// If services fail, the player must still be able to play, and must never be trapped.
TEST(Platform, MayFail) {
  struct FailingAdverts : PhoneAdverts {
    void Start(const std::string& key) override {
      PhoneAdverts::Start(key);
      throw std::runtime_error("no adverts");
    }
    void Load(AdKind kind, const std::string& unit) override {
      ++LoadCount;
      PhoneAdverts::Load(kind, unit);
    }
    void Show(AdKind) override { throw std::runtime_error("the advert has expired"); }
    int LoadCount = 0;
  };
  struct FailingStore : BillingLibrary {
    void Call(std::string_view, const std::vector<std::string>&) override {
      throw std::runtime_error("no store");
    }
  };
  struct FailingAnalytics : PhoneAnalytics {
    void StartLumoAPISession(const std::string&) override { throw std::runtime_error("no analytics"); }
    std::string GetAnalyticsUserId() override { throw std::runtime_error("not started"); }
  };
  support::ExpectFailures();
  PhoneRun run;
  const auto adverts = std::make_shared<FailingAdverts>();
  AdMediationAgent::Service = adverts;
  AndroidBillingProxy::LibraryFactory = [](auto...) { return std::make_shared<FailingStore>(); };
  LumoAnalytics::Facade = std::make_shared<FailingAnalytics>();
  SendToLibrary = [](auto, auto, const auto&) { throw std::runtime_error("no service"); };
  ASSERT_TRUE(support::OpenGame(run.Loop));
  const int loadedBefore = adverts->LoadCount;
  EXPECT_FALSE(AdMediationAgent::Show(AdKind::Interstitial));
  EXPECT_EQ(run.Loop.PausedStepsLeft, 0) << "no advert is shown, so the game must continue";
  EXPECT_EQ(adverts->LoadCount, loadedBefore + 1) << "another advert must be loaded";
  EXPECT_EQ(LumoAnalytics::GetAnalyticsUserId(), "") << "the exception must not reach a login";
  constexpr int storeTimeout = 11 * 60;  // in frames; the game waits ten seconds for the store
  run.Step(storeTimeout);                // until the first attempt to connect has failed
  bool isOver = false;
  run.Game.Purchases.PurchaseBehindLoadingScreen(
      {.ProductId = "net.quintera.brisklet.5", .OnDone = [&](PurchaseResult, HeldCoins) { isOver = true; }});
  run.Step(storeTimeout);
  EXPECT_TRUE(isOver) << "the loading screen must disappear";
}

// The player may quit while the game is still starting.
TEST(Platform, ReceivesTheEventsOfARunThatEndsEarly) {
  const auto analytics = std::make_shared<PhoneAnalytics>();
  {
    engine::MemoryFiles files;
    engine::Loop loop;
    const GameRun game({.Analytics = analytics});
    SetKey("Analytics", "a key");
    LumoAnalytics::Prepare();
    EventSender::SendEventThreaded("Search");
  }
  EXPECT_TRUE(analytics->SentEvents.starts_with("Search"));
}

// The game starts again in the same run when the server has deleted the player.
TEST(Platform, IsNotifiedOnceOfAWipeAfterARestart) {
  const auto analytics = std::make_shared<PhoneAnalytics>();
  engine::MemoryFiles files;
  engine::Loop loop;
  const GameRun game({.Analytics = analytics});
  SetKey("Analytics", "a key");
  for (int start = 0; start < 2; ++start) LumoAnalytics::Prepare();
  {
    Transaction neverCommitted(game.Data->Database);
    game.Data->Resets.Reset();
  }
  EXPECT_EQ(analytics->ResetCount, 0);
  game.Data->Resets.WipeAll();
  EXPECT_EQ(analytics->ResetCount, 1);
  EXPECT_EQ(analytics->WipeCount, 1);
}

TEST(Platform, IsReplacedBySimulatedLibrariesInATrial) {
  engine::MemoryFiles files;
  engine::Loop loop;
  const GameRun game({.Adverts = std::make_shared<PhoneAdverts>(), .Services = SendToPhoneService});
  for (const char* service : {"Adverts", "Conversion"}) SetKey(service, "a key");
  SimulatedPlatform{.Adverts = true, .AttributionStatus = "Organic"}.Apply();
  AdvertisingInit::Init();
  ConversionSdkController::Init();
  for (int i = 0; i < 3; ++i) loop.Step(false);
  EXPECT_FALSE(std::dynamic_pointer_cast<PhoneAdverts>(*AdMediationAgent::Service));
  EXPECT_EQ((*ConversionDataService::LastConversionData)->af_status, "Organic");
}

// The threads of a phone's SDKs keep running while the game ends and starts again in the same process. They
// may call RunOnMainThread at any time.
TEST(Platform, MayCallTheGameFromAnyThreadAtAnyTime) {
  const auto mainThread = std::this_thread::get_id();
  std::atomic<bool> ended = false;
  int calls = 0;
  std::vector<std::thread> libraries;
  for (int i = 0; i < 4; ++i)
    libraries.emplace_back([&] {
      for (; !ended; std::this_thread::yield())
        engine::Loop::RunOnMainThread([&] { calls += std::this_thread::get_id() == mainThread; });
    });
  for (int run = 0; run < 100; ++run) {
    engine::Loop loop;
    const int before = calls;
    while (calls == before) {
      loop.PausedStepsLeft = run % 2;
      loop.Step(false);
      std::this_thread::yield();
    }
  }
  ended = true;
  for (std::thread& library : libraries) library.join();
}

}  // namespace
}  // namespace game
