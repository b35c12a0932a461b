// Connecting the player's account to Facebook, and logging out.
#include <gtest/gtest.h>

#include "analytics/event_sender.h"
#include "backend/fb_connect_and_link_services.h"
#include "backend/network_helper.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/paid_goods.h"
#include "data/tessary_date_time.h"
#include "engine/clock.h"
#include "engine/texts.h"
#include "events/crown_rush_event_manager.h"
#include "shell/focus.h"
#include "social/friends/facebook_dialogs.h"
#include "social/friends/facebook_executor.h"
#include "social/friends/login_utils.h"
#include "support/facebook_server.h"
#include "support/fake_game_server.h"
#include "support/map_fixture.h"
#include "ui/loading_screen_displayer.h"
#include "ui/tessary_scene_manager.h"
#include "wire/event_messages.h"
#include "wire/progress_messages.h"
#include "wire/session_messages.h"

namespace game {
namespace {

using enum wire::MessageTypes;

struct FacebookLogin : testing::Test, MapFixture {
  using MapFixture::Run;
  support::FakeGameServer server;
  std::optional<support::FacebookServer> facebook{std::in_place};

  // Accounts on the game server. `Guest` was created on this phone, and `Moved` was moved here from another
  // device. `Connected` belongs to Facebook user 9001.
  static constexpr int64_t Guest = 8801, Moved = 8802, Other = 8803, Connected = 9;
  static constexpr int LevelsWon = 12, CoinsOnServer = 5, Purchase = 500;

  FacebookLogin() : MapFixture({.LevelsWon = LevelsWon}) {
    NetworkHelper::Connected = true;
    Run.Data->User.UserId = Guest;
    Run.Data->User.Token = "guest";
    StepUntilSettled();
    server.Reply(PING_MSG, wire::PingResponseMessage{.serverTime = 1'700'000'000'000});
    server.Reply(SYNC_FULL_MSG,
                 wire::SyncFullResponseMessage{.inventory = wire::InventoryMetaData{.coins = CoinsOnServer}});
  }
  // Signs the player in with the account that is connected to Facebook.
  void Connect() {
    UserIdHelper& player = Run.Data->User;
    player.AddOldUser(Guest, "guest");
    player.UserId = Connected;
    player.FacebookId = "9001";
    player.FacebookToken = support::FacebookServer::Token;
    player.WriteToDb();
    bool isDone = false;
    FacebookExecutor::Execute([&](bool) { isDone = true; });
    ASSERT_TRUE(StepUntil([&] { return isDone; }));
  }
  // Lets the server respond to a login that the Facebook user already has an account.
  void ReplyWithConnectedAccount() {
    wire::FacebookConnectResponseMessage reply{.newFBUser = 2};  // switches to another account
    reply.user =
        wire::UserMetaData{.userId = Connected, .token = "nine", .fbId = "9001", .fbToken = "secret-9001"};
    server.Reply(FB_CONNECT_MSG, reply);
  }
  // Begins with a new account, as after a reinstallation.
  void StartAnew() const {
    Run.Data->Resets.ResetAll();
    Run.Data->User.UserId = Other;
    Run.Data->User.Token = "guest";
  }
  // Signs in with the connected account. Returns the player's coins when its progress has arrived.
  int CoinsAfterLogin() {
    ReplyWithConnectedAccount();
    LoginUtils::StartLogin("popup", FacebookDialogRequest::NoSceneLoad);
    const UserIdHelper& player = Run.Data->User;
    EXPECT_TRUE(RespondUntil([&] { return player.UserId == Connected && !player.IsProgressMissing(); }));
    return Run.Data->Inventory.GetItemAmount(InventoryItemType::Coins);
  }
  // Responds to all requests from the game until the condition is true. Returns whether it is.
  bool RespondUntil(const std::function<bool()>& condition) {
    return StepUntil([&] {
      if (!server.Requests().empty()) server.Respond();
      return condition();
    });
  }
  // Responds to all requests from the game until there have been none for a while.
  void RespondToRequests() {
    for (int frame = 0, calm = 0; frame < 600 && calm < 60; ++frame, ++calm) {
      Step();
      if (server.Requests().empty()) continue;
      server.Respond();
      calm = 0;
    }
  }
  bool IsLoadingScreenVisible() { return LoadingScreenDisplayer::IsLoadingBeingDiplayed(); }
};

TEST_F(FacebookLogin, SwitchesToTheAccountConnectedBefore) {
  ReplyWithConnectedAccount();
  std::string results;
  LoginUtils::StartLogin("popup", FacebookDialogRequest::NoSceneLoad,
                         [&](bool ok) { results += ok ? "yes" : "no"; });
  RespondToRequests();
  EXPECT_EQ(results, "yes");
  EXPECT_EQ(Front(), "FacebookConnectedDialog");
  EXPECT_EQ(Run.Data->User.UserId, Connected);
  EXPECT_EQ(Run.Data->User.OldUserId(), Guest);
  EXPECT_EQ(Manager().CurrentLevelNo, 1) << "the map must belong to the new account";
  EXPECT_FALSE(IsLoadingScreenVisible());
  EXPECT_FALSE(LoginUtils::LoginInprogress);
  EventSender::Dispose();
  const auto events = EventSender::CachedEvents();
  const auto report = std::ranges::find(events, "FacebookConnect", &EventSender::CachedEvent::n);
  ASSERT_NE(report, events.end());
  EXPECT_EQ(report->v, LevelsWon + 1) << "the level before the change of accounts";
}

// After a reinstallation, the store immediately restores earlier purchases.
TEST_F(FacebookLogin, TransfersPurchasesRestoredAfterAReinstallation) {
  StartAnew();
  PaidGoods::Record({{InventoryItemType::Coins, Purchase}});
  EXPECT_EQ(CoinsAfterLogin(), CoinsOnServer + Purchase);
}

TEST_F(FacebookLogin, DoesntTransferPurchasesThatAnotherAccountHasReceived) {
  StartAnew();
  PaidGoods::Record({{InventoryItemType::Coins, Purchase}});
  StartAnew();
  EXPECT_EQ(CoinsAfterLogin(), CoinsOnServer);
}

// Only this phone has the tokens of the accounts that aren't connected to Facebook.
TEST_F(FacebookLogin, LosesNoneOfThreeAccounts) {
  FbConnectAndLinkServices::SwitchUser(Moved, "moved", {}, {});
  Run.Data->User.MarkProgressReceived();
  Run.Data->Levels.SaveOrUpdateLevel(200, 1000, 3);
  FbConnectAndLinkServices::SwitchUser(Connected, "nine", "9001", "secret-9001");
  for (const int64_t next : {Moved, Guest, Moved}) {
    LoginUtils::StartLogout();
    RespondToRequests();
    EXPECT_EQ(Run.Data->User.UserId, next);
    EXPECT_EQ(Run.Data->User.Token, next == Moved ? "moved" : "guest");
    Run.Dialogs.ClearAll(true);
  }
}

TEST_F(FacebookLogin, ReturnsToEachOfThreeGuestAccountsInTurn) {
  const auto play = [&](int level) {
    server.Reply(SYNC_FULL_MSG, wire::SyncFullResponseMessage{.levelProgress = {{level, 1, 1}},
                                                              .inventory = wire::InventoryMetaData{}});
    Run.Data->User.MarkProgressReceived();
    Run.Data->Levels.SaveOrUpdateLevel(level, 1000, 3);
  };
  FbConnectAndLinkServices::SwitchUser(Moved, "moved", {}, {});
  play(200);
  FbConnectAndLinkServices::SwitchUser(Other, "third", {}, {});
  play(3);
  for (const auto& [next, level] : {std::pair{Moved, 200}, {Guest, LevelsWon}, {Other, 3}, {Moved, 200}}) {
    LoginUtils::StartLogout();
    RespondToRequests();
    EXPECT_EQ(Run.Data->User.UserId, next);
    play(level);
  }
}

TEST_F(FacebookLogin, FailsIfTheServerHasntReceivedAllProgress) {
  server.Refuse(SYNC_FULL_MSG, wire::ResultCodes::RESULT_FAIL_GENERIC);
  LoginUtils::StartLogin("popup", FacebookDialogRequest::LoginInOk);
  RespondToRequests();
  EXPECT_EQ(Front(), "FacebookConnectFailedDialog");
  EXPECT_EQ(Run.Data->User.UserId, Guest);
  EXPECT_EQ(Run.Data->Levels.GetHighestLevelUserWon(), LevelsWon);
}

// Responses that are still pending must not reach the destroyed game.
TEST_F(FacebookLogin, DoesntCrashIfTheGameEndsDuringIt) {
  LoginUtils::StartLogin("popup", FacebookDialogRequest::LoginInOk);
  for (int i = 0; i < 20 && server.NextCommands() != std::vector{SYNC_FULL_MSG}; ++i) server.Respond();
  server.Respond();
  Step(3);
  EXPECT_FALSE(server.Requests().empty());
}

// The map may show an event's dialog instead of the one about the login.
TEST_F(FacebookLogin, PaysTheWelcomeCoinsWhicheverDialogTheMapShows) {
  constexpr int allPlayers = 15;
  EventDataHelper::Instance()->UpdateEventsFromBackend(
      {{.id = 1, .type = GeneralEventManager::CROWN_RUSH, .duration = 1000, .filter = allPlayers}});
  for (const std::string shown : {"FacebookConnectedDialog", "CrownRushInfoDialog"}) {
    CrownRushEventManager& event = *GeneralEventManager::CrownRush();
    event.DidShowInfoPopupAutomatically = true;
    event.ShouldShowInfoPopupAutomatically = shown == "CrownRushInfoDialog";
    LoginUtils::ShowWhenMapOpens({FacebookDialogRequest::LoginInOk, HeldCoins(100)});
    TessarySceneManager::Load(Scenes::Map);
    WaitForDialog(shown);
    Run.Dialogs.CloseCurrentDialog();
    Step(5 * 60);  // time for another dialog to open
    EXPECT_EQ(Front(), "");
    EXPECT_EQ(Run.Data->Inventory.DelayedCoins, 0);
  }
}

TEST_F(FacebookLogin, PaysTheWelcomeCoinsEvenIfTheSceneChanges) {
  Run.Dialogs.ShowDialog<FacebookConnectedDialog>("FacebookConnectedDialog")->WelcomeCoins = HeldCoins(100);
  EXPECT_EQ(Run.Data->Inventory.DelayedCoins, 100);
  Run.Dialogs.ClearAll(true);
  Step();
  EXPECT_EQ(Run.Data->Inventory.DelayedCoins, 0);
}

TEST_F(FacebookLogin, ReportsFailuresAndOffersARetry) {
  std::string results;
  facebook->Agrees = false;
  LoginUtils::StartLogin("popup", FacebookDialogRequest::LoginInOk,
                         [&](bool ok) { results += ok ? "yes" : "no"; });
  RespondToRequests();
  EXPECT_EQ(results, "no");
  ASSERT_EQ(Front(), "FacebookConnectFailedDialog");
  facebook->Agrees = true;  // now the game server can't be reached
  SetAddress("GameServer", "");
  Press("Button");
  RespondToRequests();
  EXPECT_EQ(Front(), "FacebookConnectFailedDialog");
  EXPECT_FALSE(IsLoadingScreenVisible());
}

TEST_F(FacebookLogin, FailsAtOnceWithoutFacebook) {
  SetKey("Facebook", "");
  std::optional<bool> result;
  LoginUtils::StartLogin("popup", FacebookDialogRequest::LoginInOk, [&](bool ok) { result = ok; });
  EXPECT_EQ(result, false);
  EXPECT_FALSE(IsLoadingScreenVisible());
}

// The first sign-in window closes only after the second one has opened, and then returns the token of another
// user.
TEST_F(FacebookLogin, IgnoresTheResultOfAnEarlierAttempt) {
  struct FakeFacebookSdk : FacebookSdk {
    std::vector<TokenCallback>& Open;
    explicit FakeFacebookSdk(std::vector<TokenCallback>& open) : Open(open) {}
    void SignIn(std::vector<std::string>, TokenCallback done) override { Open.push_back(std::move(done)); }
    void Refresh(const FacebookToken&, TokenCallback) override {}
    void Send(FacebookRequest, std::function<void(const FacebookResponse&)>) override {}
  };
  std::vector<FacebookSdk::TokenCallback> windows;
  FacebookSession::Instance()->Sdk = std::make_unique<FakeFacebookSdk>(windows);
  engine::FakeClock clock;
  const auto returnLater = [&] {  // the player needs ten minutes to sign in
    clock.Advance(600);
    LastTimeFocused = Loop.Now();
  };
  std::string results;
  const auto logIn = [&] {
    LoginUtils::StartLogin("popup", FacebookDialogRequest::LoginInOk,
                           [&](bool ok) { results += ok ? "yes " : "no "; });
  };
  logIn();
  returnLater();  // the sign-in window opens before the next frame
  Step(60);
  EXPECT_EQ(results, "") << "the response may still be in flight";
  StepUntil([&] { return !results.empty(); });
  EXPECT_EQ(results, "no ");
  Run.Dialogs.ClearAll(true);
  logIn();
  ASSERT_EQ(windows.size(), 2u);
  windows[0](FacebookToken{"secret", "9002"});
  Step(3);
  EXPECT_EQ(results, "no ");
  windows[1]({});
  Step(3);
  EXPECT_EQ(results, "no no ");
  EXPECT_FALSE(FacebookSession::Instance()->IsLoggedIn());
  Run.Dialogs.ClearAll(true);
  logIn();
  returnLater();
  windows[2](FacebookToken{"secret", "9001"});
  Step(3);
  EXPECT_TRUE(FacebookSession::Instance()->IsLoggedIn());
}

TEST_F(FacebookLogin, AsksForAnotherSignInAfterARefusal) {
  server.Refuse(FB_CONNECT_MSG, wire::ResultCodes::RESULT_INVALID_FB_CONNECT_SCENARIO);
  LoginUtils::StartLogin("popup", FacebookDialogRequest::LoginInOk);
  RespondToRequests();
  ASSERT_EQ(Front(), "FacebookConnectFailedDialog");
  facebook->Agrees = false;
  std::string results;
  LoginUtils::StartLogin("popup", FacebookDialogRequest::LoginInOk, [&](bool) { results = "asked again"; });
  Step(3);
  EXPECT_EQ(results, "asked again") << "Facebook must be asked before the game server";
}

TEST_F(FacebookLogin, StoresARenewedToken) {
  Connect();
  Run.Data->User.FacebookToken = "old";
  Run.Data->User.WriteToDb();
  FacebookSession::Instance()->LogOut();
  FacebookSession::Instance()->LogIn({}, [](bool) {});
  EXPECT_EQ(Run.Data->SimpleProperties.FindValueByKey(KeyFacebookToken), support::FacebookServer::Token);
}

TEST_F(FacebookLogin, KeepsTheAccountIfALogoutCantReachTheServer) {
  Connect();
  SetAddress("GameServer", "");
  Run.Dialogs.ShowDialog("FacebookLogoutConfirmationDialog");
  WaitForDialog("FacebookLogoutConfirmationDialog");
  EXPECT_EQ(Text("Message"), engine::Term("Dialog_FacebookLogoutConfirmationDialog_GuestMessage"));
  Press("Logout");
  WaitForDialog("FacebookLogoutFailedDialog");
  EXPECT_EQ(Run.Data->User.FacebookId, "9001");
  EXPECT_EQ(Run.Data->Levels.GetHighestLevelUserWon(), LevelsWon);
}

TEST_F(FacebookLogin, TellsThePlayerIfTheOtherAccountCantBeLoaded) {
  Run.Data->User.AddOldUser(Moved, "moved");
  SetAddress("GameServer", "");
  LoginUtils::StartLogout();
  RespondToRequests();
  EXPECT_EQ(Front(), "");
  EXPECT_EQ(TextAt("Toast/Message/Text"), engine::Term("Error_TryAgain"));
  EXPECT_EQ(Run.Data->User.UserId, Guest);
}

TEST_F(FacebookLogin, RequestsTheGuestsProgressUntilItArrives) {
  Connect();
  server.Reply(PING_MSG, wire::PingResponseMessage{.serverTime = 1'700'000'000'000, .syncId = 40});
  server.Reply(SYNC_FULL_MSG, wire::SyncFullResponseMessage{.levelProgress = {{LevelsWon, 1, 1}},
                                                            .inventory = wire::InventoryMetaData{}});
  LoginUtils::StartLogout();
  ASSERT_TRUE(RespondUntil([&] { return Run.Data->User.UserId == Guest; }));
  for (int i = 0; i < 5 && server.NextCommands() != std::vector{SYNC_FULL_MSG}; ++i) server.Respond();
  ASSERT_EQ(server.NextCommands(), std::vector{SYNC_FULL_MSG});
  TessaryDateTime::UpdateServerTimeAndResetEarnedLifeCount(1'700'000'000'000, "");
  server.Respond(503);
  EXPECT_EQ(Run.Data->Levels.GetHighestLevelUserWon(), 0);
  RespondToRequests();
  EXPECT_EQ(Run.Data->Levels.GetHighestLevelUserWon(), LevelsWon);
}

TEST_F(FacebookLogin, LeavesNoDataOfTheAccountAfterALogout) {
  Connect();
  Files.Write(Files.DataFolder() / "FacebookImages/FB_9011", "photo", engine::FileAccess::Everyone);
  LoginUtils::StartLogout();
  RespondToRequests();
  EXPECT_EQ(Run.Data->User.UserId, Guest);
  EXPECT_EQ(Run.Data->User.Token, "guest");
  EXPECT_FALSE(FacebookSession::Instance()->IsLoggedIn());
  EXPECT_FALSE(Files.Exists(Files.DataFolder() / "FacebookImages/FB_9011"));
  for (const auto& row : Run.Data->Database.ExecuteQuery("select pvalue from simple_properties"))
    EXPECT_NE(row[0].AsText(), support::FacebookServer::Token);
  WaitForDialog("FacebookLogoutSuccededDialog");
}

TEST_F(FacebookLogin, LeavesNoFilesOfAnAccountThatTheServerHasDeleted) {
  Connect();
  const std::string dataOfGuest = std::to_string(Guest) + ".dat";
  const std::vector<std::string> names = {std::to_string(Connected) + ".dat", "FacebookImages/FB_9011",
                                          "game.db.damaged2-wal", dataOfGuest};
  for (const std::string& name : names)
    Files.Write(Files.DataFolder() / name, "friends", engine::FileAccess::Everyone);
  Run.Data->Resets.WipeAll();
  for (const std::string& name : names)
    EXPECT_EQ(Files.Exists(Files.DataFolder() / name), name == dataOfGuest) << name;
}

}  // namespace
}  // namespace game
