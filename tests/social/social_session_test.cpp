// The connection to the teams server: choice of the host, login, and connection losses.
#include "social/social_session.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>

#include "analytics/event_sender.h"
#include "analytics/lumo_analytics.h"
#include "engine/label.h"
#include "engine/texts.h"
#include "shell/constants.h"
#include "shell/focus.h"
#include "support/social_fixture.h"

namespace game {
namespace {

using support::CountEvents;
using support::TeamError;

struct SocialSessionTest : testing::Test {
  support::SocialFixture game;

  std::string Url() { return game.Server.Newest().Request.Url; }
  SocialState State() const { return game.Hub().State(); }
  // Sends the game to the background and back.
  void ReturnToGame() {
    game.Map.Loop.Pause(true);
    LastTimeFocused = game.Map.Loop.Now();  // as FocusListener does
    game.Map.Loop.Pause(false);
  }
  // Waits until the player's return to the game no longer explains a connection loss.
  void StayInGame() {
    ASSERT_TRUE(game.WaitUntil([] { return !SocialSession::JustAfterFocusIn(); }));
  }
  // The player uses another phone. The server keeps only the newest connection, and closes this one.
  void ConnectOtherPhone() { game.Server.SendToGame("41"); }
};

TEST_F(SocialSessionTest, ThePlayerLogsInWithIdAndToken) {
  game.Server.AcceptConnection();
  game.Server.Emit("do-Authenticate");
  EXPECT_EQ(game.TakeReceivedEvents(), R"(["reply-Authenticate",{"userId":"7","token":"secret","version":")" +
                                           std::string(Constants::ClientVersion) + R"("}])");
  game.Server.Emit("do-Authenticate-Result", R"(true,{"id":5000000001,"nick":"Zoë"})");
  EXPECT_EQ(game.Session().CurrentSocialUser->Id, 5000000001);
  EXPECT_EQ(game.Player.User.NickName(), "Zoë");
  EXPECT_EQ(State(), SocialState::NotJoinedToAnyTeam);
  EXPECT_EQ(game.TakeReceivedEvents(),
            R"(["request-update-user-level",61] ["request-read-inbox"] ["request-suggest-team",61])");
}

TEST_F(SocialSessionTest, ARefusedPlayerSeesMaintenanceAndCanTryAgain) {
  game.Server.AcceptConnection();
  game.Server.Emit("do-Authenticate-Result", "false");
  EXPECT_EQ(State(), SocialState::Maintenance);
  EXPECT_FALSE(game.Session().IsReady());
  const uint64_t refused = game.Server.Newest().Number;
  ReturnToGame();  // the connection is still open
  game.WaitForConnection();
  ASSERT_NE(game.Server.Newest().Number, refused);
  game.LogIn();
  EXPECT_EQ(State(), SocialState::NotJoinedToAnyTeam);
}

TEST_F(SocialSessionTest, TheServerCanOnlyRedirectToAPlainHostName) {
  game.LogIn();
  const std::string before = Url();
  for (const char* evil : {"", "evil.example/x?", "user@evil.example", "a.example:80@evil.example",
                           "a.example:", "a.example:1234567", "a b", "a\\u0000b", "[::1]", "a.example#"}) {
    SCOPED_TRACE(evil);
    game.Hub().JoinToTeam(106, {JoinReason::JOIN});
    game.Reject("join-team", TeamError::WrongHost, R"("host":")" + std::string(evil) + "\"");
    EXPECT_EQ(Url(), before);
  }
}

TEST_F(SocialSessionTest, ARedirectedRequestIsRepeatedAtTheOtherHost) {
  game.LogIn();
  game.Hub().JoinToTeam(106, {JoinReason::JOIN});
  game.Reject("join-team", TeamError::WrongHost, R"("host":"b.example:7103")");
  game.WaitForConnection();
  EXPECT_EQ(Url(), "https://b.example:7103/socket.io/?EIO=4&transport=websocket");
  EXPECT_EQ(State(), SocialState::NotJoinedToAnyTeam) << "the page must not change";
  game.Server.AcceptConnection();
  game.Server.Emit("do-Authenticate-Result", R"(true,{"id":7,"nick":"Zoë","maxLevelReached":61})");
  game.Advance(0.1);
  EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-read-inbox"] ["request-join-team",106,61])");
}

TEST_F(SocialSessionTest, ALostConnectionIsRestored) {
  game.LogIn();
  StayInGame();
  game.Server.End(engine::SocketError::ConnectionLost);
  EXPECT_EQ(State(), SocialState::NoConnection);
  EXPECT_FALSE(game.Session().CurrentSocialUser);
  game.LogIn();
  EXPECT_EQ(State(), SocialState::NotJoinedToAnyTeam);
}

TEST_F(SocialSessionTest, ALostConnectionIsHiddenRightAfterThePlayersReturn) {
  game.LogIn();
  ReturnToGame();
  game.Server.End(engine::SocketError::ConnectionLost);
  game.WaitForConnection();
  game.Server.End(engine::SocketError::ConnectionFailed);
  EXPECT_EQ(State(), SocialState::NotJoinedToAnyTeam);
  EXPECT_TRUE(game.Map.At("Pages/Social/Content/Loading").Active());
  EXPECT_TRUE(game.WaitUntil([this] { return State() == SocialState::NoConnection; }));
  EXPECT_FALSE(game.Map.At("Pages/Social/Content/Loading").Active());
}

TEST_F(SocialSessionTest, TheMostRecentlyUsedPhoneGetsTheConnection) {
  for (const bool opensPage : {false, true}) {
    SCOPED_TRACE(opensPage ? "the player opens the team page" : "the player returns to the game");
    game.LogIn();
    EXPECT_EQ(State(), SocialState::NotJoinedToAnyTeam);
    StayInGame();
    ConnectOtherPhone();
    game.Advance(15);
    EXPECT_TRUE(game.Server.Connections().empty()) << "the other phone must stay connected";
    if (opensPage)
      game.Map.Pages().ShowPage(MapPage::Social);
    else
      ReturnToGame();
  }
  game.LogIn();
  EXPECT_EQ(State(), SocialState::NotJoinedToAnyTeam);
}

TEST_F(SocialSessionTest, APhoneThatWasDisconnectedInTheBackgroundReconnectsWhenThePlayerReturns) {
  game.LogIn();
  StayInGame();
  ReturnToGame();
  ConnectOtherPhone();  // this happened in the background, and is only noticed now
  game.LogIn();
  EXPECT_EQ(State(), SocialState::NotJoinedToAnyTeam);
}

TEST_F(SocialSessionTest, ATeamMemberCountsAsUnknownOnlyIfTwoLoginsSaySo) {
  game.Player.User.UpdateUserTeam(4711, "Zoo", 3);
  for (const bool isSecondLogin : {false, true}) {
    game.Server.AcceptConnection();
    game.Server.Emit("do-Authenticate-Result", "true,null");
    EXPECT_EQ(game.Session().IsReady(), isSecondLogin);
    EXPECT_EQ(game.Player.User.TeamId(), isSecondLogin ? 0 : 4711);
    game.Advance(0.1);
  }
  EXPECT_EQ(State(), SocialState::NotJoinedToAnyTeam);
}

TEST_F(SocialSessionTest, ThePhoneDoesntReconnectToAClosedServer) {
  ASSERT_TRUE(game.WaitUntil([this] { return !game.Http.Requests().empty(); }));
  EXPECT_EQ(game.Http.Requests()[0].Request.Url, "https://host1.example/status/");
  game.Http.Respond(200, R"({"error":99})");
  EXPECT_EQ(State(), SocialState::Maintenance);
  game.Advance(30);
  EXPECT_EQ(State(), SocialState::Maintenance);
  EXPECT_TRUE(game.Server.Connections().empty());
  ReturnToGame();
  game.LogIn();
  EXPECT_EQ(State(), SocialState::NotJoinedToAnyTeam);
}

TEST_F(SocialSessionTest, TheTeamsOwnHostIsTriedFirstAndItsFailureIsShown) {
  game.Player.User.UpdateUserTeam(4711, "Zoo", 3);
  game.Session().Reconnect();
  game.WaitForConnection();
  EXPECT_TRUE(Url().starts_with("https://host4.example/")) << "4711 mod 4 + 1 = 4";
  EXPECT_TRUE(game.WaitUntil([this] { return State() == SocialState::NoConnection; }));
}

TEST_F(SocialSessionTest, ASlowLoginIsntInterruptedByAReconnect) {
  game.Server.AcceptConnection();
  const uint64_t connection = game.Server.Newest().Number;
  for (int second = 0; second < 50; ++second) {
    game.Server.Ping();
    game.Advance(1);
  }
  ASSERT_EQ(game.Server.Newest().Number, connection);
  game.LogIn();
  EXPECT_EQ(State(), SocialState::NotJoinedToAnyTeam);
}

TEST_F(SocialSessionTest, AttemptsToConnectBecomeRarerUntilThePlayerNeedsTheServer) {
  const auto countAttempts = [this](int seconds) {
    int count = 0;
    for (int i = 0; i < seconds * 2; ++i, game.Advance(0.5))
      for (; !game.Server.Connections().empty(); ++count)
        game.Server.End(engine::SocketError::ConnectionFailed);
    return count;
  };
  struct Service : AnalyticsFacade {
    void SendEvent(const std::string&, std::optional<int>, std::optional<int>, const std::string&,
                   const std::string&, const std::string&, const std::string&) override {}
  };
  LumoAnalytics::Facade = std::make_shared<Service>();
  countAttempts(2 * 60);
  EXPECT_LE(countAttempts(10 * 60), 20);
  EventSender::Dispose();
  EXPECT_EQ(
      std::ranges::count(EventSender::CachedEvents(), "SocketConnectionError", &EventSender::CachedEvent::n),
      1)
      << "each of these events starts a network test";
  for (const auto& action : std::initializer_list<std::function<void()>>{
           [this] { ReturnToGame(); }, [this] { game.Map.Pages().ShowPage(MapPage::Social); },
           [this] { game.Hub().JoinToTeam(106, {JoinReason::JOIN}); }}) {
    countAttempts(1);
    action();
    game.Advance(0.1);
    EXPECT_EQ(countAttempts(1), 1);
  }
}

TEST_F(SocialSessionTest, AttemptsToRejoinTheTeamBecomeRarerIfItRefusesThePlayer) {
  game.Player.User.UpdateUserTeam(106, "Ducks", 3);
  for (const TeamError refusal : {TeamError::WasRejected, TeamError::WrongHost}) {
    SCOPED_TRACE(int(refusal));
    int joins = 0;
    for (const double end = game.Map.Loop.Now() + 10 * 60; game.Map.Loop.Now() < end; game.Advance(0.1)) {
      if (game.Server.Connections().empty()) continue;
      if (!game.Server.Newest().Open) game.Server.AcceptConnection();
      if (!game.Session().IsReady())
        game.Server.Emit("do-Authenticate-Result", R"(true,{"id":7,"nick":"Zoë","teamId":106})");
      game.Server.Ping();
      if (!CountEvents(game.TakeReceivedEvents(), "request-join-team")) continue;
      ++joins;
      game.Reject("join-team", refusal, R"("host":"other.example")");
    }
    EXPECT_GE(joins, 10);
    EXPECT_LE(joins, 100);
  }
}

TEST_F(SocialSessionTest, WithoutANetworkTheConnectionIsClosedAfterAWhile) {
  game.LogIn();
  game.Http.IsOffline = true;
  game.Advance(3);
  EXPECT_TRUE(game.Session().IsConnected()) << "the network may return soon";
  EXPECT_TRUE(game.WaitUntil([this] { return !game.Session().HasSocket(); }));
  EXPECT_EQ(State(), SocialState::NoConnection);
  EXPECT_EQ(game.Hub().NoInternetInfoText->Text(), engine::Term("YouNeedInternetWithReason"));
  game.Http.IsOffline = false;
  for (int i = 0; i < 2; ++i) {  // this network allows only web pages
    game.WaitForConnection();
    game.Server.End(engine::SocketError::ConnectionFailed);
  }
  EXPECT_EQ(game.Hub().NoInternetInfoText->Text(), engine::Term("Page_Team_UnreachableMessage"));
  game.LogIn();
  EXPECT_EQ(State(), SocialState::NotJoinedToAnyTeam);
}

// The page shows why the game can't connect, instead of a loading wheel that never ends.
TEST(SocialHelper, StopsLoadingIfThereAreNoServers) {
  const struct {
    const char* What;
    int LevelsWon;
    bool Online;
    int64_t UserId;
    SocialState Shown;
  } cases[] = {{"too early", 19, true, 7, SocialState::TooEarly},
               {"offline", 20, false, 7, SocialState::NoConnection},
               {"no teams server", 20, true, 7, SocialState::Maintenance},
               {"no account either", 20, true, 0, SocialState::Maintenance}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.What);
    engine::FakeHttp http;
    http.IsOffline = !c.Online;
    MapFixture map({.LevelsWon = c.LevelsWon});
    map.Run.Data->User.UserId = c.UserId;
    map.StepUntilSettled();
    EXPECT_TRUE(map.StepUntil([&] { return !map.At("Pages/Social/Content/Loading").Active(); }));
    EXPECT_EQ(SocialHelper::Instance()->State(), c.Shown);
  }
}

}  // namespace
}  // namespace game
