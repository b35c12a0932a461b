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

constexpr int SecondSteps = 60, MinuteSteps = 60 * SecondSteps;
constexpr int NoAdvert = 204;  // error code of an advert service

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

  void StartService() const {
    SetKey("Adverts", "a key");
    AdvertisingInit::Init();
    driver.Step();
  }
  // Shows a video. Adds "yes" to `Results` when the player has earned the reward, or "no" when they haven't.
  void ShowVideo() {
    AdvertisingManager::ShowRewardedVideoButtonClicked("win",
                                                       [this](bool seen) { Results += seen ? "yes" : "no"; });
  }
  void LeaveAndReturn() {
    loop.Pause(true);
    loop.Pause(false);
  }
  // Whether game time passes. It doesn't while an advert is shown.
  bool IsTimePassing() const {
    const uint64_t before = loop.FrameNumber();
    driver.Step(10);
    const uint64_t passed = loop.FrameNumber() - before;
    EXPECT_TRUE(passed == 0 || passed == 10) << passed;
    return passed > 0;
  }

  std::string Results;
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
  EXPECT_EQ(ads->LoadCount, 2) << "an interstitial and a video";

  const auto expectLoadAfter = [&](int seconds) {
    const int before = ads->LoadCount;
    AdMediationAgent::OnLoadFailed(AdKind::Interstitial, NoAdvert);
    driver.Step(std::max(0, seconds * SecondSteps - 2));
    EXPECT_EQ(ads->LoadCount, before) << seconds;
    driver.Step(4);
    EXPECT_EQ(ads->LoadCount, before + 1) << seconds;
  };
  for (const int seconds : {0, 2, 4, 6, 15, 30, 60, 60}) expectLoadAfter(seconds);
  AdMediationAgent::OnLoaded(AdKind::Interstitial);
  expectLoadAfter(0);
}

TEST_F(Adverts, PauseGameTimeUntilTheyEnd) {
  for (void (*end)() : {+[] { AdMediationAgent::OnHidden(AdKind::Interstitial); },
                        +[] { AdMediationAgent::OnDisplayFailed(AdKind::Interstitial, NoAdvert); }}) {
    AdMediationAgent::Show(AdKind::Interstitial);
    EXPECT_FALSE(IsTimePassing());
    end();
    EXPECT_TRUE(IsTimePassing());
  }
}

TEST_F(Adverts, PauseTheGameForALimitedTimeIfTheServiceNeverReportsTheEnd) {
  ShowVideo();
  driver.Step(5 * MinuteSteps);
  EXPECT_FALSE(IsTimePassing()) << "a video may stay open for several minutes";
  driver.Step(5 * MinuteSteps);
  EXPECT_TRUE(IsTimePassing());
  driver.Step(2 * SecondSteps);
  EXPECT_EQ(Results, "no") << "the callback must run even without a reported end";

  ShowVideo();
  AdMediationAgent::OnReward();
  driver.Step(2 * MinuteSteps);
  EXPECT_TRUE(IsTimePassing()) << "after the reward, the game resumes sooner";
  EXPECT_EQ(Results, "noyes");
}

TEST_F(Adverts, EndSoonAfterTheyHaveSentTheGameToTheBackground) {
  StartService();
  ShowVideo();
  LeaveAndReturn();
  driver.Step(5 * SecondSteps);
  EXPECT_TRUE(IsTimePassing()) << "the system may have closed the video";
}

TEST_F(Adverts, ContinueAfterAPauseIfTheyAreShownInsideTheGame) {
  StartService();
  ShowVideo();
  clock.Advance(20);
  LeaveAndReturn();
  driver.Step(10 * SecondSteps);
  AdMediationAgent::OnReward();
  EXPECT_EQ(Results, "yes");
}

TEST_F(Adverts, GiveNoRewardIfTheyCantBeShown) {
  ShowVideo();
  AdMediationAgent::OnDisplayFailed(AdKind::Rewarded, NoAdvert);
  EXPECT_EQ(Results, "no");
}

TEST_F(Adverts, AreShownToReturningPlayersExceptAfterAdvertsSignInsAndPurchases) {
  StartService();
  // Returns the number of adverts that appear when the player returns after this time.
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
  AdvertisingManager::ShowRewardedVideoButtonClicked("win");
  AdMediationAgent::OnReward();
  EXPECT_EQ(shownAfter(60), 0) << "the player has followed the link at the end of a video";
  AdMediationAgent::OnHidden(AdKind::Rewarded);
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
