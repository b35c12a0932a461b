// Cash mode: the reward server manages money and lives, and nothing is paid or charged twice.
#include <gtest/gtest.h>

#include "adverts/ad_mediation_agent.h"
#include "adverts/advertising_manager.h"
#include "analytics/conversion_data_service.h"
#include "app/game_run.h"
#include "app/simulated_platform.h"
#include "board/level_outcome.h"
#include "cash/cash_comfig_help.h"
#include "cash/cash_user_service.h"
#include "data/inventory_item_type.h"
#include "dialogs/prelevel_dialog.h"
#include "dialogs/win_dialog.h"
#include "engine/clock.h"
#include "engine/http.h"
#include "engine/keyboard.h"
#include "engine/label.h"
#include "engine/preferences.h"
#include "engine/template.h"
#include "engine/texts.h"
#include "levels/level_record.h"
#include "map/map_manager.h"
#include "shell/addresses.h"
#include "social/friends/login_utils.h"
#include "support/dialog_driver.h"
#include "support/dialog_scene.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

// The responses of the reward server contain these fields, among others (see cash_entities.h):
//   Level            next level to be won
//   Usd              balance in cents
//   Strength         lives; Strength_ is their maximum
//   Seconds          time until the next life; Seconds_ is the time between two
//   DailyADStrength  videos that can still be watched today for lives
//   GCount           withdrawals made
//   LId              id of the reward for the next level
constexpr const char* PlayerJson =
    R"({"Token": "seven.abc.def", "N1": 0, "Level": 3, "Usd": 200, "Strength": 3, "Strength_": 3, "Seconds_": 600,
        "DailyADStrength": 5, "AdvStrength": 1, "LId": 10, "LType": 2, "LAmount": 150, "LMultiple": 2, "LNext": 3})";

// Returns the player's account as the reward server sends it when the player logs in again.
std::string Account(UserEntity user) {
  user.Strength_ = 3;
  user.Seconds_ = 600;
  return WriteEntity(user);
}

// Advert service with a single video, which lasts until the test ends it.
struct OneVideo : AdService {
  bool Ready = true;
  void Start(const std::string&) override {}
  void Load(AdKind, const std::string&) override {}
  bool IsReady(AdKind) const override { return Ready; }
  void Show(AdKind) override { Ready = false; }
  void ShowBanner(const std::string&, bool) override {}
  void SetUserId(const std::string&) override {}
};

struct CashMode : testing::Test {
  CashMode() {
    support::OpenDialogScene();
    driver.Step(2);
    CashUserService::OnOrganic = CashComfigHelp::OnOrganic;
    CashUserService::OnNonOrganic = CashComfigHelp::OnNonOrganic;
    SetAddress("RewardServer", "https://money.example/brisklet");
    SetKey("Conversion", "a key");
    SetKey("Adverts", "a key");
  }

  // Returns the pending request, or an empty string if there is none:
  //   "login", "strength"  requests the account, or only the lives
  //   "gonext 10"          starts the level whose reward has the id 10
  //   "reward 10 2"        claims the reward 10. The last number is 2 if a video has doubled it, otherwise 1.
  //   "strength/adv 5"     claims lives for a video. Five videos were left today.
  //   "goods/20 me 0"      withdraws 20 dollars to the account "me", after no earlier withdrawals
  std::string PendingRequest() const {
    if (http.Requests().empty()) return {};
    const engine::HttpRequest& request = http.Requests().front().Request;
    EXPECT_EQ(request.Method, engine::HttpRequest::Kind::Post);
    std::string pending = request.Url.substr(std::string("https://money.example/brisklet/").size());
    for (const engine::HttpField& field : request.Fields)
      if (field.Name != "Token") pending += " " + field.Value;
    return pending;
  }
  void Respond(std::string body) { http.Respond(200, std::move(body)); }
  void LoseResponse() { http.Respond({.Result = engine::HttpResult::TimedOut, .RequestSent = true}); }
  void StartInCashMode() {
    CashUserService::StartEstimateCash();
    ConversionDataService::HandleReceiveConversionData(R"({"af_status": "Non-organic"})");
    Respond(PlayerJson);
    ASSERT_TRUE(CashComfigHelp::IsCash);
  }
  void PressRetry() const {
    driver.WaitForDialog("RetryNetDialog");
    driver.Press("Button");
  }
  // Shows the dialog that follows a won level.
  WinDialog& ShowWin(int levelNo = 3) {
    auto* dialog = run.Dialogs.ShowDialog<WinDialog>("WinForCashDialog");
    dialog->Win(LevelOutcome({.LevelNo = levelNo}));
    return *dialog;
  }

  engine::MemoryFiles files;
  engine::FakeHttp http;
  engine::Loop loop;
  GameRun run;
  DialogDriver driver;
};

TEST_F(CashMode, IsOnlyForPlayersWhoCameThroughACampaign) {
  StartInCashMode();
  EXPECT_EQ(CashUserService::LoadCashUser()->Token, "abc.def");
  EXPECT_EQ(run.Data->Levels.GetHighestLevelUserWon(), 2);
  EXPECT_EQ(run.Data->Lives.MaximumLifes(), 3);
  EXPECT_EQ(CashComfigHelp::FormatDollars(CashComfigHelp::Cash), "2.00");
}

TEST_F(CashMode, TakesNothingFromThePlayerIfTheServersResponseAtTheNextLaunchIsInvalid) {
  StartInCashMode();
  for (const char* answer :
       {"{}", "<html>", R"({"Level": 1, "Strength": -1, "Strength_": 3, "Seconds_": 9})",
        R"({"Token": "", "N1": 0, "Level": 0, "Usd": 0, "Strength": 0, "Strength_": 0, "LId": 0})"}) {
    CashUserService::StartEstimateCash();
    EXPECT_EQ(PendingRequest(), "login");
    Respond(answer);
    EXPECT_FALSE(CashComfigHelp::IsCash);
    EXPECT_EQ(CashUserService::LoadCashUser()->Token, "abc.def");
    EXPECT_EQ(run.Data->Levels.GetHighestLevelUserWon(), 2);
  }
}

// Servers may omit fields that are 0.
TEST_F(CashMode, AcceptsAccountsWithoutLivesOrLevel) {
  for (const bool organic : {true, false}) {
    engine::Preferences::Current().SetString("CashUserPref", "");
    ConversionDataService::LastConversionData = std::nullopt;
    CashUserService::StartEstimateCash();
    ConversionDataService::HandleReceiveConversionData(organic ? R"({"af_status": "Organic"})"
                                                               : R"({"af_status": "Non-organic"})");
    Respond(organic ? R"({"Token": "seven.abc", "N1": 1})" : R"({"Token": "seven.abc", "Strength_": 3})");
    EXPECT_EQ(CashComfigHelp::IsCash, !organic);
    CashUserService::StartEstimateCash();
    ASSERT_EQ(PendingRequest(), "login") << "the account must have been stored";
    Respond(organic ? R"({"N1": 1})" : R"({"Strength_": 3, "Seconds_": 600, "Seconds": 500})");
    EXPECT_EQ(CashComfigHelp::IsCash, !organic);
  }
  EXPECT_EQ(run.Data->Lives.CurrentLifeData(), (LifeData{0, 500}));
  CashComfigHelp::OnQueryStrength();
  Respond(R"({"Strength": 2, "Seconds": -7})");
  EXPECT_EQ(run.Data->Lives.CurrentLifeData(), (LifeData{2, 500}))
      << "an invalid time must not affect the lives";
}

TEST_F(CashMode, IsRuledOutWithoutAnAttributionService) {
  SetKey("Conversion", "");
  CashUserService::StartEstimateCash();
  EXPECT_EQ(CashComfigHelp::LoginStatus, ServiceLoginStatus::Complete);
  EXPECT_EQ(PendingRequest(), "");
}

// After half a minute, the player counts as organic.
TEST_F(CashMode, IsRuledOutIfTheAttributionServiceDoesntRespond) {
  CashUserService::StartEstimateCash();
  driver.Step(30 * 60 + 2);
  EXPECT_EQ(PendingRequest(), "register 1");
  http.Respond(500);
  EXPECT_EQ(CashComfigHelp::LoginStatus, ServiceLoginStatus::Complete);
  EXPECT_FALSE(CashUserService::LoadCashUser());
}

// The game doesn't wait for the attribution service. It tries again at its next launch.
TEST_F(CashMode, IsRuledOutForThisRunWithoutANetwork) {
  http.IsOffline = true;
  CashUserService::StartEstimateCash();
  driver.Step(3);
  EXPECT_EQ(CashComfigHelp::LoginStatus, ServiceLoginStatus::Complete);
  http.IsOffline = false;
  ConversionDataService::HandleReceiveConversionData(R"({"af_status": "Non-organic"})");
  EXPECT_EQ(PendingRequest(), "");
}

TEST_F(CashMode, PaysEachRewardOnce) {
  StartInCashMode();
  const char* next = R"({"Id": 11, "Type": 2, "Amount": 150, "Multiple": 2, "Next": 5})";
  CashComfigHelp::OnReward(2);
  CashComfigHelp::OnReward(2);
  EXPECT_EQ(PendingRequest(), "reward 10 2");
  Respond(next);
  EXPECT_EQ(PendingRequest(), "");
  EXPECT_EQ(CashComfigHelp::FormatDollars(CashComfigHelp::Cash), "5.00");

  // The claim never reached the server, so the game sends it again. The reward must still be doubled.
  CashComfigHelp::OnReward(2);
  LoseResponse();
  PressRetry();
  EXPECT_EQ(PendingRequest(), "login");
  Respond(Account({.Level = 5, .Usd = 500, .Strength = 3, .LId = 11}));
  EXPECT_EQ(PendingRequest(), "reward 11 2");
  Respond(next);  // the server repeats the same reward
  EXPECT_EQ(CashComfigHelp::FormatDollars(CashComfigHelp::Cash), "8.00");
  EXPECT_EQ(PendingRequest(), "login");
  LoseResponse();
  CashComfigHelp::OnReward(1);
  Respond(next);
  EXPECT_EQ(CashComfigHelp::FormatDollars(CashComfigHelp::Cash), "8.00");
  Respond(Account({.Level = 5, .Usd = 800, .Strength = 3, .LId = 12, .LType = 2, .LNext = 5}));
  EXPECT_TRUE(CashComfigHelp::PaysCash()) << "the next reward must be taken from the account";

  // The claim reached the server, but the response was lost.
  CashComfigHelp::OnReward(2);
  LoseResponse();
  PressRetry();
  Respond(Account(
      {.Level = 6, .Usd = 1100, .Strength = 3, .LId = 13, .LType = 2, .LAmount = 100, .LMultiple = 1}));
  EXPECT_EQ(PendingRequest(), "");
  EXPECT_EQ(CashComfigHelp::RewardStatus, ServiceRewardStatus::RewardSuccess);
  EXPECT_EQ(CashComfigHelp::FormatDollars(CashComfigHelp::Cash), "11.00");

  CashComfigHelp::OnReward(1);
  Respond(R"({"Id": 14})");
  EXPECT_EQ(CashComfigHelp::FormatDollars(CashComfigHelp::Cash), "12.00") << "no video doubles this reward";
}

TEST_F(CashMode, KeepsADoubledRewardAcrossARestart) {
  StartInCashMode();
  for (const auto& [multiple, claim] : {std::pair{2, "reward 10 2"}, {1, "reward 11 1"}}) {
    LevelOutcome won({.LevelNo = 3});
    SavePendingWin(won);
    CashComfigHelp::OnReward(multiple);
    LoseResponse();
    CashComfigHelp::RewardStatus = ServiceRewardStatus::Null;  // as after a restart of the game
    CashUserService::StartEstimateCash();
    Respond(Account({.Level = 3, .LId = CashComfigHelp::LevelReward->Id}));
    EXPECT_EQ(PendingRequest(), claim);
    Respond(R"({"Id": 11})");
  }
}

TEST_F(CashMode, TakesNoSecondLifeIfOnlyTheResponseWasLost) {
  StartInCashMode();
  run.Data->Lives.UseLife();
  EXPECT_EQ(PendingRequest(), "gonext 10");
  LoseResponse();
  PressRetry();
  Respond(Account({.Level = 3, .Strength = 2, .Seconds = 500, .LId = 10}));
  EXPECT_EQ(PendingRequest(), "") << "the server has already taken the life";
  EXPECT_EQ(CashComfigHelp::GonextStatus, ServiceGonextStatus::GonextSuccess);
  EXPECT_EQ(run.Data->Lives.CurrentLifeData().LivesCount, 2);
}

// The level must still cost a life, even if the lives are updated between the attempts.
TEST_F(CashMode, TakesTheLifeForALevelEvenIfTheRequestFailsTwice) {
  StartInCashMode();
  run.Data->Lives.UseLife();
  http.Respond(500);
  CashComfigHelp::OnQueryStrength();
  Respond(R"({"Strength": 3, "DailyADStrength": 5})");
  for (const bool failsAgain : {true, false}) {
    PressRetry();
    Respond(Account({.Level = 3, .Strength = 3, .LId = 10}));
    EXPECT_EQ(PendingRequest(), "gonext 10");
    if (failsAgain) http.Respond(500);
  }
  Respond(R"({"Strength": 2, "Seconds": 600})");
  EXPECT_EQ(run.Data->Lives.GetNumberOfLives(), 2);
}

TEST_F(CashMode, OffersOneRetryEvenIfARequestFailsSeveralTimes) {
  StartInCashMode();
  for (int i = 0; i < 3; ++i) {
    CashComfigHelp::OnAddStrengthByAd();
    http.Respond(502);
  }
  PressRetry();
  driver.Step(60);
  EXPECT_EQ(driver.Front(), "");
  EXPECT_EQ(PendingRequest(), "strength/adv 5");
}

TEST_F(CashMode, ShowsNoDialogWhenABackgroundRequestFails) {
  StartInCashMode();
  CashComfigHelp::OnQueryStrength();
  http.Respond(502);
  driver.Step(60);  // longer than a dialog needs to open
  EXPECT_EQ(driver.Front(), "");
}

TEST_F(CashMode, TakesOneLifeEvenIfAnotherIsRegainedMeanwhile) {
  engine::FakeClock clock;
  StartInCashMode();
  run.Data->Lives.UseLife();
  LoseResponse();
  clock.Advance(600);
  PressRetry();
  Respond(Account({.Level = 3, .Strength = 3, .LId = 10}));
  EXPECT_EQ(PendingRequest(), "");
  EXPECT_EQ(run.Data->Lives.CurrentLifeData().LivesCount, 3);
}

TEST_F(CashMode, StartsNoLevelBeforeTheServerHasConfirmedIt) {
  StartInCashMode();
  EXPECT_TRUE(CashComfigHelp::IsStartConfirmed());
  run.Data->Lives.UseLife();
  EXPECT_FALSE(CashComfigHelp::IsStartConfirmed());
  http.Respond(500);
  EXPECT_FALSE(CashComfigHelp::IsStartConfirmed());
  PressRetry();
  Respond(Account({.Level = 3, .Strength = 3, .LId = 10}));
  EXPECT_FALSE(CashComfigHelp::IsStartConfirmed());
  Respond(R"({"Strength": 2, "Seconds": 600})");
  EXPECT_TRUE(CashComfigHelp::IsStartConfirmed());
}

TEST_F(CashMode, ReportsLivesToTheGameServerOnlyIfTheirNumberHasChanged) {
  StartInCashMode();
  run.Data->Lives.UpdateFromRewardServer({2, 600});
  run.Data->Inventory.MarkInventoriesAsSynced();
  for (const auto& [lives, isNews] : {std::pair{2, false}, {3, true}}) {
    CashComfigHelp::OnQueryStrength();
    Respond(R"({"Seconds": 599, "DailyADStrength": 5, "Strength": )" + std::to_string(lives) + "}");
    EXPECT_EQ(run.Data->Inventory.AreThereUnsyncedItems(), isNews);
  }
}

// The player has won 20 levels, but the reward server has counted only two of them. It takes the next win for
// level 3, which pays money.
TEST_F(CashMode, KeepsWonLevelsAndPaysByTheServersCount) {
  run.Data->Levels.SetLevelNo(20);
  StartInCashMode();
  EXPECT_EQ(run.Data->Levels.GetHighestLevelUserWon(), 20) << "registering late must not cost any levels";
  EXPECT_EQ(CashComfigHelp::NextCashLevel(), 21);
  EXPECT_TRUE(CashComfigHelp::PaysCash());
  CashComfigHelp::OnReward(1);
  EXPECT_EQ(CashComfigHelp::NextCashLevel(), 0) << "unknown while a claim is pending";
  run.Data->Levels.SetLevelNo(21);
  Respond(R"({"Id": 11, "Type": 1, "Amount": 5, "Multiple": 1, "Next": 6})");
  EXPECT_EQ(CashComfigHelp::NextCashLevel(), 24);
  EXPECT_FALSE(CashComfigHelp::PaysCash());

  // After a switch to another account on the game server, the number of wins stored on the reward server can
  // raise the player's progress, but never lower it.
  for (const auto& [won, stays] : {std::pair{50, 50}, {1, 3}}) {
    run.Data->Levels.Reset();
    run.Data->Levels.SetLevelNo(won);
    CashComfigHelp::ApplyLevel();
    EXPECT_EQ(run.Data->Levels.GetHighestLevelUserWon(), stays);
  }

  CashUserService::StartEstimateCash();
  Respond(Account({.Level = 1000000, .Strength = 3}));
  EXPECT_TRUE(CashComfigHelp::IsCash);
  EXPECT_EQ(run.Data->Levels.GetHighestLevelUserWon(), 3) << "a level that doesn't exist must be ignored";
}

TEST_F(CashMode, DoesNotCountLeagueStagesAsLevels) {
  const int last = HighestPlayableLevel();
  StartInCashMode();
  run.Data->Levels.SetLevelNo(last - 1);
  LevelOutcome stage({.LevelNo = 7, .LeagueStage = 1});
  SavePendingWin(stage);
  FinishPendingWin();
  CashUserService::StartEstimateCash();
  Respond(Account({.Level = last + 1, .Strength = 3, .LId = 11, .LType = 2, .LNext = last + 3}));
  EXPECT_EQ(run.Data->Levels.GetHighestLevelUserWon(), last - 1);
  EXPECT_EQ(CashComfigHelp::NextCashLevel(), 0) << "the next paid level is beyond the last one";
}

TEST_F(CashMode, ReadsNumbersSentAsStrings) {
  const auto user = ReadEntity<UserEntity>(
      R"({"Level": "3", "Strength": "2", "Strength_": "3", "Seconds_": "600", "LId": "10003", "LNext": "x"})");
  ASSERT_TRUE(user);
  EXPECT_EQ(user->LId, 10003);
  EXPECT_EQ(user->LNext, 0);
  EXPECT_FALSE(ReadEntity<RewardEntity>(R"({"Id": 1.5, "Type": 2, "Amount": 150})"))
      << "a reward claimed with a wrong id would never be paid";
}

TEST_F(CashMode, IgnoresAnAccountWithoutAToken) {
  CashUserService::StartEstimateCash();
  ConversionDataService::HandleReceiveConversionData(R"({"af_status": "Non-organic"})");
  Respond(R"({"N1": 0, "Level": 3, "Strength": 3, "Strength_": 3, "Seconds_": 600})");
  EXPECT_FALSE(CashComfigHelp::IsCash);
  EXPECT_FALSE(CashUserService::LoadCashUser());
}

TEST_F(CashMode, CanBeTestedInTheDeveloperPanel) {
  SetKey("TestPanelToken", "abc.def");
  engine::Node& panel = engine::Template::Find("Tools/cash_bench")->Instantiate();
  const std::pair<const char*, const char*> buttons[] = {{"Register", "register 0"},
                                                         {"Login", "login"},
                                                         {"Gonext", "gonext 10035"},
                                                         {"QueryStrength", "strength"},
                                                         {"AddStrengthByAd", "strength/adv 20"},
                                                         {"Reward", "reward 10000 1"},
                                                         {"Withdraw", "goods/20 0 0"},
                                                         {"QueryAdInterCount", "adi"}};
  for (const auto& [button, pending] : buttons) {
    driver.Tap(engine::Vec2(panel.Find(button)->WorldPosition()));
    EXPECT_EQ(PendingRequest(), pending);
    Respond(PlayerJson);
  }
  EXPECT_EQ(CashUserService::LoadCashUser()->Token, "abc.def")
      << "the panel must store the account that it registers";
}

// A retried request contains the same number of videos or withdrawals as before, even if the game has
// received a new number in the meantime.
TEST_F(CashMode, RetriesWithTheOriginalValues) {
  StartInCashMode();
  CashComfigHelp::OnAddStrengthByAd();
  EXPECT_EQ(PendingRequest(), "strength/adv 5");
  LoseResponse();
  CashComfigHelp::OnQueryStrength();
  Respond(R"({"Strength": 3, "DailyADStrength": 4})");
  PressRetry();
  EXPECT_EQ(PendingRequest(), "strength/adv 5")
      << "with a new number, the server would grant the lives twice";
  Respond(R"({"Strength": 3, "DailyADStrength": 4})");

  CashComfigHelp::OnWithdraw("me");
  LoseResponse();
  CashComfigHelp::OnReward(1);
  LoseResponse();
  PressRetry();
  Respond(Account({.Level = 4, .Usd = 2100, .GCount = 1, .Strength = 3, .LId = 11}));
  PressRetry();
  EXPECT_EQ(PendingRequest(), "goods/20 me 0") << "with a new number, the server would send the money twice";
  Respond(R"({"Usd": 2100, "GCount": 1})");
  EXPECT_EQ(driver.Front(), "PayPalResultDialog");
}

TEST_F(CashMode, KeepsPayingAfterTheServerWasRestoredFromABackup) {
  StartInCashMode();
  CashComfigHelp::OnReward(1);
  Respond(R"({"Id": 5, "Type": 1, "Multiple": 1, "Next": 2})");
  EXPECT_EQ(PendingRequest(), "login") << "the reward for that level has already been claimed";
  const char* account =
      R"({"Level": 2, "Usd": 2000, "GCount": 1, "Strength": 3, "Strength_": 3, "Seconds_": 600, "LId": 5})";
  Respond(account);
  CashComfigHelp::OnWithdraw("me");
  Respond(R"({"Usd": 2000})");
  Respond(account);
  PressRetry();
  EXPECT_EQ(PendingRequest(), "goods/20 me 1") << "the response had no GCount";
  Respond(R"({"Usd": 2000, "GCount": 0})");
  Respond(PlayerJson);
  PressRetry();
  EXPECT_EQ(PendingRequest(), "goods/20 me 0");
}

TEST_F(CashMode, AcceptsAWithdrawalResponseOfAllZeros) {
  StartInCashMode();
  CashComfigHelp::OnWithdraw("me");
  Respond(R"({"Usd": 0, "GCount": 0})");
  driver.Step(40);
  EXPECT_EQ(driver.Front(), "");
  EXPECT_EQ(CashComfigHelp::Cash, 0);
}

TEST_F(CashMode, PaysEvenIfTheServerSentAWrongRewardId) {
  StartInCashMode();
  run.Data->Lives.UseLife();
  LoseResponse();
  PressRetry();
  const std::string account =
      R"({"N1": 0, "Level": 3, "Usd": 200, "Strength": 2, "Strength_": 3, "Seconds_": 600, "LType": 2, "LId": )";
  Respond(account + "1e300}");
  CashComfigHelp::OnReward(1);
  EXPECT_EQ(PendingRequest(), "login") << "the account must be read to find the reward id";
  Respond(account + "3}");
  EXPECT_EQ(PendingRequest(), "reward 3 1");
  http.Respond(403);
  PressRetry();
  Respond(account + "10}");
  EXPECT_EQ(PendingRequest(), "reward 10 1") << "the server still expects this level";
}

TEST_F(CashMode, RetriesTwoRequestsAtOnce) {
  StartInCashMode();
  run.Data->Lives.UseLife();
  LoseResponse();
  CashComfigHelp::OnReward(1);
  LoseResponse();
  PressRetry();
  PressRetry();
  EXPECT_EQ(PendingRequest(), "login");
  Respond(Account({.Level = 4, .Strength = 2, .Seconds = 500, .LId = 11}));
  EXPECT_EQ(CashComfigHelp::GonextStatus, ServiceGonextStatus::GonextSuccess);
  EXPECT_EQ(CashComfigHelp::RewardStatus, ServiceRewardStatus::RewardSuccess);
}

TEST_F(CashMode, ClaimsTheRewardWhateverHappensToTheVideo) {
  StartInCashMode();
  engine::Preferences::Current().SetInt("CashTutorial", 1);
  const RewardEntity reward = CashComfigHelp::LevelReward;
  enum Result { Unseen, Seen, SeenReportedLate };
  for (const Result end : {Unseen, Seen, SeenReportedLate}) {
    AdMediationAgent::Service = std::make_shared<OneVideo>();
    ShowWin();
    driver.WaitForDialog("WinForCashDialog");
    EXPECT_EQ(driver.Text("Reward"), "+1.50");
    driver.Press("Buttons/Offer/Video");
    driver.Press("Buttons/Offer/Video");  // an impatient player taps twice
    EXPECT_EQ(PendingRequest(), "");
    if (end == Seen) AdMediationAgent::OnReward();
    AdMediationAgent::OnHidden(AdKind::Rewarded);
    if (end == SeenReportedLate) AdMediationAgent::OnReward();
    ASSERT_TRUE(driver.StepUntil([&] { return !http.Requests().empty(); }));
    const std::string claim = end == Unseen ? "reward 10 1" : "reward 10 2";
    ASSERT_EQ(PendingRequest(), claim);
    LoseResponse();
    driver.WaitForDialog("RetryNetDialog");
    DialogManager::Instance()->ClearAll(true);  // as a scene change does
    PressRetry();
    Respond(PlayerJson);
    ASSERT_EQ(PendingRequest(), claim);
    Respond(R"({"Id": 11, "Type": 1, "Next": 9})");
    EXPECT_EQ(CashComfigHelp::RewardStatus, ServiceRewardStatus::RewardSuccess);
    CashComfigHelp::LevelReward = reward;
  }
}

// An advert can send the game to the background, which would interrupt the claim.
TEST_F(CashMode, ShowsAnAdvertOnlyWhenTheRewardIsClaimed) {
  StartInCashMode();
  AdMediationAgent::Service = std::make_shared<OneVideo>();
  constexpr int levelWithAdvert = 20;
  ShowWin(levelWithAdvert).ContinueButton();
  ASSERT_EQ(PendingRequest(), "reward 10 1");
  EXPECT_FALSE(AdvertisingManager::IsAdvertShown());
  Respond(R"({"Id": 11, "Type": 1, "Next": 9})");
  EXPECT_TRUE(AdvertisingManager::IsAdvertShown());
}

// The response arrives right after the retry dialog has closed. The card must not be unfolding again.
TEST_F(CashMode, ShowsTheDoubledRewardInFullSizeAfterARetry) {
  StartInCashMode();
  engine::Preferences::Current().SetInt("CashTutorial", 1);
  AdMediationAgent::Service = std::make_shared<OneVideo>();
  ShowWin();
  driver.WaitForDialog("WinForCashDialog");
  driver.Press("Buttons/Offer/Video");
  AdMediationAgent::OnReward();
  AdMediationAgent::OnHidden(AdKind::Rewarded);
  ASSERT_TRUE(driver.StepUntil([&] { return !http.Requests().empty(); }));
  LoseResponse();
  PressRetry();
  Respond(PlayerJson);
  driver.Step(4);
  Respond(R"({"Id": 11, "Type": 1, "Next": 9})");
  driver.Step(30);
  EXPECT_EQ(driver.Text("Reward"), "+3.00");
  EXPECT_EQ(driver.Part("Reward").Scale().x, 1);
}

TEST_F(CashMode, LeadsToTheWalletAfterTheFirstWin) {
  StartInCashMode();
  const auto video = std::make_shared<OneVideo>();
  AdMediationAgent::Service = video;
  ShowWin();
  driver.Step(180);  // until the tutorial points at the wallet
  driver.Press("Buttons/Offer/Video");
  EXPECT_TRUE(video->Ready) << "first, only the wallet can be tapped";
  driver.Press("Wallet");
  ASSERT_EQ(driver.Front(), "WalletDialog");
  run.Dialogs.CloseCurrentDialog();
  driver.WaitForDialog("WinForCashDialog");
  driver.Press("Buttons/Offer/Video");
  AdMediationAgent::OnReward();
  AdMediationAgent::OnHidden(AdKind::Rewarded);
  driver.Step(2);
  EXPECT_EQ(PendingRequest(), "reward 10 2");
  Respond(R"({"Id": 11, "Type": 1, "Next": 9})");
  EXPECT_EQ(driver.Text("Reward"), "+3.00");
  EXPECT_EQ(driver.Text("Wallet/Balance"), "5.00");
  EXPECT_TRUE(driver.StepUntil([&] { return loop.SceneName() == "NewMapSceneForCash"; }));
}

TEST_F(CashMode, ShowsTheMoneyAndTheNextPaidLevelOnTheMap) {
  StartInCashMode();
  loop.LoadScene("NewMapSceneForCash");
  driver.Step(3);
  const auto part = [](std::string_view path) { return MapManager::Instance()->Host().Find(path); };
  EXPECT_EQ(part("Pages/Map/Top/Cash/Text")->Get<engine::Label>()->Text(), "2.00");
  EXPECT_EQ(part("Pages/Map/Bottom/NextReward/Text")->Get<engine::Label>()->Text(),
            engine::Format(engine::Term("NextRewardHintText"), 3));
  EXPECT_EQ(PendingRequest(), "strength") << "the lives are updated regularly";
  Respond(R"({"Strength": 1, "Seconds": 500, "DailyADStrength": 5})");
  EXPECT_EQ(run.Data->Lives.GetNumberOfLives(), 1);
  driver.Step(60 * 10);
  EXPECT_EQ(PendingRequest(), "strength") << "the next request follows ten seconds later";
  driver.Tap(engine::Vec2(part("Pages/Map/Top/Cash")->WorldPosition()));
  EXPECT_EQ(driver.Front(), "WalletDialog");
}

TEST_F(CashMode, StartsNoFacebookLoginWhileAWinIsBeingPaid) {
  StartInCashMode();
  engine::Preferences::Current().SetInt("CashTutorial", 1);
  for (const char* service : {"Facebook", "GameServer"}) SetAddress(service, "https://game.example/");
  SetKey("Facebook", "a key");
  SimulatedPlatform{.FacebookUser = FacebookToken{"secret", "9001"}}.Apply();
  WinDialog& dialog = ShowWin();
  driver.WaitForDialog("WinForCashDialog");
  dialog.ContinueButton();
  driver.Tap(engine::Vec2(dialog.Host().FindDescendant("Connect")->Find("Button")->WorldPosition()));
  EXPECT_FALSE(LoginUtils::LoginInprogress) << "the login would only end during the next level";
}

TEST_F(CashMode, PaysNothingForATestLevel) {
  StartInCashMode();
  auto* dialog = DialogManager::Instance()->ShowDialog<WinDialog>("WinDialog");
  dialog->Win(LevelOutcome({.LevelNo = 3, .IsTest = true}));
  dialog->ContinueButton();
  driver.Step(60);
  EXPECT_EQ(PendingRequest(), "");
}

TEST_F(CashMode, OffersNoVideoBeyondTheDailyLimit) {
  StartInCashMode();
  run.Data->Lives.UpdateFromRewardServer({0, 500});
  run.Dialogs.ShowDialog("OutOfLiivesInCashMapDialog");
  driver.WaitForDialog("OutOfLiivesInCashMapDialog");
  for (const int videosLeft : {1, 0}) {
    CashComfigHelp::OnAddStrengthByAd();
    Respond(R"({"Strength": 1, "Seconds": 500, "DailyADStrength": )" + std::to_string(videosLeft) + "}");
    driver.Step(60);
    EXPECT_EQ(driver.Part("Offer").Active(), videosLeft > 0);
  }
}

TEST_F(CashMode, GivesLivesAndCoinsForVideosWatchedToTheEnd) {
  StartInCashMode();
  run.Data->Lives.UpdateFromRewardServer({0, 500});
  const auto watch = [&](const char* dialog, const char* button, bool toTheEnd) {
    driver.WaitForDialog(dialog);
    AdMediationAgent::Service = std::make_shared<OneVideo>();
    driver.Press(button);
    if (toTheEnd) AdMediationAgent::OnReward();
    AdMediationAgent::OnHidden(AdKind::Rewarded);
    driver.Step(62);  // the service may report the reward up to a second later
  };
  for (const bool toTheEnd : {false, true}) {
    run.Dialogs.ShowDialog<PrelevelDialog>("PrelevelDialog")->SetContent({.LevelNo = 3});
    driver.WaitForDialog("PrelevelDialog");
    driver.Press("Play");
    watch("OutOfLiivesInCashMapDialog", "Offer/Video", toTheEnd);
    EXPECT_EQ(PendingRequest(), toTheEnd ? "strength/adv 5" : "");

    const int coins = run.Data->Inventory.GetItemAmount(InventoryItemType::Coins);
    run.Dialogs.ShowDialog("BuyCoinInCashMapDialog");
    watch("BuyCoinInCashMapDialog", "Video", toTheEnd);
    EXPECT_EQ(run.Data->Inventory.GetItemAmount(InventoryItemType::Coins) > coins, toTheEnd);
  }
}

TEST_F(CashMode, ClosesHintsAutomatically) {
  constexpr int hintSteps = 6 * 60;  // a little longer than a hint stays
  DialogManager::Instance()->ShowDialog("HintDialog");
  driver.Step(60);
  CashComfigHelp::OnAddStrengthByAd();
  http.Respond(500);
  driver.Step(hintSteps);
  ASSERT_EQ(driver.Front(), "RetryNetDialog");
  driver.Press("Button");
  driver.Step(hintSteps);
  EXPECT_EQ(driver.Front(), "");
}

TEST_F(CashMode, PaysAWithdrawalOnce) {
  StartInCashMode();
  CashComfigHelp::Cash = 1999;
  DialogManager::Instance()->ShowDialog("WalletDialog");
  driver.WaitForDialog("WalletDialog");
  EXPECT_EQ(driver.Text("Money"), "$ 20");
  driver.Press("Button");
  EXPECT_EQ(driver.Front(), "") << "the balance is one cent short";
  CashComfigHelp::Cash = 2000;
  DialogManager::Instance()->ShowDialog("WalletDialog");
  driver.WaitForDialog("WalletDialog");
  driver.Press("Button");
  driver.WaitForDialog("PayPalDialog");
  driver.Press("Button");
  EXPECT_EQ(PendingRequest(), "") << "no PayPal account was entered";
  for (const char* piece : {"me", "@mail.example "}) {
    EXPECT_EQ(PendingRequest(), "") << "the address is still incomplete";
    engine::Keyboard::Instance().Type(piece);
    driver.Step();
    driver.Press("Button");
  }
  EXPECT_EQ(PendingRequest(), "goods/20 me@mail.example 0");
  LoseResponse();
  PressRetry();
  Respond(R"({"Usd": 0, "GCount": 1})");
  EXPECT_EQ(driver.Front(), "PayPalResultDialog");
  EXPECT_EQ(CashComfigHelp::Cash, 0);
}

}  // namespace
}  // namespace game
