// Loading adverts, pausing the game for them, and showing one to a player who returns to the game.
#include <gtest/gtest.h>

#include "adverts/ad_mediation_agent.h"
#include "adverts/advertising_manager.h"
#include "analytics/conversion_data_service.h"
#include "app/game_run.h"
#include "engine/clock.h"
#include "shell/addresses.h"
#include "social/friends/login_utils.h"
#include "store/tessary_billing_helper.h"
#include "support/dialog_driver.h"

namespace game {
namespace {

struct RecordingAds : AdService {
  std::string Key;
  int LoadCount = 0, ShowCount = 0;
  void Start(const std::string& key) override { Key = key; }
  void Load(AdKind, const std::string&) override { ++LoadCount; }
  bool IsReady(AdKind) const override { return true; }
  void Show(AdKind) override { ++ShowCount; }
  void ShowBanner(const std::string&, bool) override {}
  void SetUserId(const std::string&) override {}
};

struct Adverts : testing::Test {
  Adverts() { AdMediationAgent::Service = ads; }

  engine::FakeClock clock;
  engine::MemoryFiles files;
  engine::Loop loop;
  GameRun run;
  DialogDriver driver;
  const std::shared_ptr<RecordingAds> ads = std::make_shared<RecordingAds>();
};

TEST_F(Adverts, AreLoadedOnceTheServiceIsReadyAndRetriedAfterFailures) {
  AdvertisingInit::Init();
  EXPECT_FALSE(AdvertisingManager::HasAdverts()) << "the service has no key";
  AdMediationAgent::Service = ads;
  SetKey("Adverts", "a key");
  AdvertisingInit::Init();
  EXPECT_EQ(ads->Key, "a key");
  EXPECT_EQ(ads->LoadCount, 0);
  AdMediationAgent::OnInitialised();
  EXPECT_EQ(ads->LoadCount, 2);

  const auto expectLoadAfter = [&](int seconds) {
    const int before = ads->LoadCount;
    AdMediationAgent::OnLoadFailed(AdKind::Interstitial, 204);
    driver.Step(std::max(0, seconds * 60 - 2));
    EXPECT_EQ(ads->LoadCount, before) << seconds;
    driver.Step(4);
    EXPECT_EQ(ads->LoadCount, before + 1) << seconds;
  };
  for (const int seconds : {0, 2, 4, 6, 15, 30, 60, 60}) expectLoadAfter(seconds);
  AdMediationAgent::OnLoaded(AdKind::Interstitial);
  expectLoadAfter(0);
}

TEST_F(Adverts, PauseGameTimeUntilTheyEnd) {
  const auto framesPassed = [&] {
    const uint64_t before = loop.FrameNumber();
    driver.Step(10);
    return loop.FrameNumber() - before;
  };
  for (void (*end)() : {+[] { AdMediationAgent::OnHidden(AdKind::Interstitial); },
                        +[] { AdMediationAgent::OnDisplayFailed(AdKind::Interstitial, 204); }}) {
    AdMediationAgent::Show(AdKind::Interstitial);
    EXPECT_EQ(framesPassed(), 0u);
    end();
    EXPECT_EQ(framesPassed(), 10u);
  }
  std::string results;
  AdvertisingManager::ShowRewardedVideoButtonClicked("win", [&](bool all) { results += all ? "yes" : "no"; });
  driver.Step(5 * 60 * 60);
  EXPECT_EQ(framesPassed(), 0u) << "a video may stay open for several minutes";
  driver.Step(5 * 60 * 60);
  EXPECT_EQ(framesPassed(), 10u) << "the game must resume if the service never reports the end";
  driver.Step(120);
  EXPECT_EQ(results, "no") << "the callback must run even without a reported end";
  AdvertisingManager::ShowRewardedVideoButtonClicked("win", [&](bool all) { results += all ? "yes" : "no"; });
  AdMediationAgent::OnReward();
  driver.Step(2 * 60 * 60);
  EXPECT_EQ(framesPassed(), 10u) << "after the reward, the game resumes sooner";
  EXPECT_EQ(results, "noyes");

  SetKey("Adverts", "a key");
  AdvertisingInit::Init();
  driver.Step();
  AdvertisingManager::ShowRewardedVideoButtonClicked("win");
  loop.Pause(true);
  loop.Pause(false);
  driver.Step(5 * 60);
  EXPECT_EQ(framesPassed(), 10u) << "the system closed the video while the game was in the background";

  AdvertisingManager::ShowRewardedVideoButtonClicked("win", [&](bool all) { results += all ? "yes" : "no"; });
  clock.Advance(20);
  loop.Pause(true);
  loop.Pause(false);
  driver.Step(10 * 60);
  AdMediationAgent::OnReward();
  EXPECT_EQ(results, "noyesyes") << "a video shown inside the game continues after a pause";

  AdvertisingManager::ShowRewardedVideoButtonClicked("win", [&](bool all) { results += all ? "yes" : "no"; });
  AdMediationAgent::OnDisplayFailed(AdKind::Rewarded, 204);
  EXPECT_EQ(results, "noyesyesno");
}

TEST_F(Adverts, AreShownToReturningPlayersExceptAfterAdvertsSignInsAndPurchases) {
  SetKey("Adverts", "a key");
  AdvertisingInit::Init();
  driver.Step();
  const auto shownAfter = [&](double seconds) {
    const int before = ads->ShowCount;
    loop.Pause(true);
    clock.Advance(seconds);
    loop.Pause(false);
    return ads->ShowCount - before;
  };
  EXPECT_EQ(shownAfter(16), 0) << "no adverts in the first levels";
  run.Data->Levels.SetLevelNo(19);
  EXPECT_EQ(shownAfter(15), 0);
  EXPECT_EQ(shownAfter(16), 1);
  EXPECT_EQ(shownAfter(60), 0) << "an advert had sent the game to the background";
  AdMediationAgent::OnHidden(AdKind::Interstitial);
  EXPECT_EQ(shownAfter(60), 1);
  AdMediationAgent::OnHidden(AdKind::Interstitial);
  LoginUtils::LoginInprogress = true;
  EXPECT_EQ(shownAfter(60), 0) << "the player was signing in";
  LoginUtils::LoginInprogress = false;
  BillingFacade::Simulated = true;
  TessaryBillingHelper::Instance()->StartPurchase(
      {.ProductId = "net.quintera.brisklet.5", .OnDone = [](PurchaseResult, HeldCoins) {}});
  EXPECT_EQ(shownAfter(60), 0) << "the player was paying";
}

TEST(StoreLinks, NeverOpenOtherApps) {
  for (const char* link : {"https://a.example/game", "http://a.example/", "market://details?id=game"})
    EXPECT_TRUE(ConversionDataService::IsWebOrStoreLink(link)) << link;
  for (const char* link :
       {"", "file:///etc/passwd", "tel:123", "intent://a#Intent;end", "javascript:https://"})
    EXPECT_FALSE(ConversionDataService::IsWebOrStoreLink(link)) << link;
}

}  // namespace
}  // namespace game
