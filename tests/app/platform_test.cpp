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
  void Call(std::string_view method, const std::vector<std::string>& arguments) override {
    if (method == "initializeBilling") return SendResult("NativeCallInitializeResult", {"True", {}});
    if (method == "consumePurchase") Consumed += arguments[0];
    if (method != "queryInventory" && method != "startPurchase") return;
    const auto fields = StringHelper::ToObjectsFromStringRepresentation(arguments[0]);
    if (method == "startPurchase")
      return SendResult("NativeCallPurchaseSuccess", {"order 1", fields[0], "", "{}", "", "False"});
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
  void SignIn(std::vector<std::string>, TokenCallback done) override {
    Respond([done] { done(FacebookToken{"secret", "9001"}); });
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
  explicit PhoneDevice(int& notificationCount) : NotificationCount(notificationCount) {}
  DeviceNames Names() const override { return {"Phone 7", "Android", "Android 14"}; }
  void CreateLocalNotification(const LocalNotification&) override { ++NotificationCount; }
  int& NotificationCount;
};

TEST(Platform, WorksInEachRunOfAProcess) {
  for (int run = 0; run < 2; ++run) {
    const auto store = std::make_shared<PhoneStore>();
    const auto analytics = std::make_shared<PhoneAnalytics>();
    int notificationCount = 0;
    engine::MemoryFiles files;
    engine::FakeHttp network;
    engine::Loop loop;
    GameRun game({.Adverts = std::make_shared<PhoneAdverts>(),
                  .Store = store,
                  .Facebook = std::make_shared<PhoneFacebook>(),
                  .Analytics = analytics,
                  .Services = SendToPhoneService,
                  .Device = [&] { return std::make_unique<PhoneDevice>(notificationCount); }});
    const auto step = [&](int frames) {
      for (int i = 0; i < frames; ++i) loop.Step(false);
    };
    for (const char* service : {"Adverts", "Analytics", "Conversion", "Facebook"}) SetKey(service, "a key");
    SetAddress("Facebook", "https://game.example/");
    loop.LoadScene("InitialScene");
    step(300);
    EXPECT_EQ((*ConversionDataService::LastConversionData)->af_status, "Non-organic");

    bool seen = false;
    EXPECT_TRUE(AdvertisingManager::ShowRewardedVideoButtonClicked("coins", [&](bool all) { seen = all; }));
    step(1);
    EXPECT_TRUE(seen);
    EXPECT_EQ(loop.PausedStepsLeft, 0);

    const auto coins = [&] { return game.Data->Inventory.GetItemAmount(InventoryItemType::Coins); };
    const int before = coins();
    game.Purchases.StartPurchase({.ProductId = "net.quintera.brisklet.5",
                                  .Goods = {{InventoryItemType::Coins, 1000}},
                                  .OnDone = [](PurchaseResult, HeldCoins) {}});
    step(5);
    EXPECT_EQ(coins(), before + 1000);
    EXPECT_EQ(store->Consumed, "order 1");

    game.Facebook.LogIn({}, [](bool cancelled) { EXPECT_FALSE(cancelled); });
    step(1);
    EXPECT_EQ(game.Facebook.CurrentAccessToken().value_or(FacebookToken()).UserId, "9001");

    loop.Pause(true);
    EXPECT_GT(notificationCount, 0);
    loop.Quit();
    for (const char* expected : {"PurchaseSuccess", "Phone 7"})
      EXPECT_NE(analytics->SentEvents.find(expected), std::string::npos) << analytics->SentEvents;
  }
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
