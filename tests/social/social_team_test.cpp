// Responses from the teams server, and how the game handles them.
#include <gtest/gtest.h>

#include "analytics/event_sender.h"
#include "backend/fb_connect_and_link_services.h"
#include "backend/network_helper.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/server_info_data_helper.h"
#include "data/simple_db_property_dao.h"
#include "engine/texts.h"
#include "social/comic_json.h"
#include "social/friends/login_utils.h"
#include "social/join_team_action.h"
#include "social/team_change_command.h"
#include "store/sales_data.h"
#include "support/event_fixture.h"
#include "support/expect_failures.h"
#include "support/fake_game_server.h"
#include "support/social_fixture.h"
#include "wire/champions_league_messages.h"
#include "wire/progress_messages.h"

namespace game {
namespace {

using support::CountEvents;
using support::TeamError;
using support::TeamEvent;

engine::Value Json(std::string_view text) { return engine::Value::Parse(text); }

// A team of two, with an open request for lives and a completed one. src/social/README.md explains the
// fields.
constexpr std::string_view team =
    R"({"team":{"id":106,"name":"Ducks","badge":"ui/badge_3","count":2,"manager":5000000001,
  "desc":"cut off \ud83d","level":1e999,"closed":"maybe",
  "loadedUsers":{"7":{"id":7,"nick":"Zoë","maxLevelReached":61,"helpWeek":10,"helpCount":3},
                 "5000000001":{"id":5000000001,"nick":"Ida","helpWeek":11,"helpCount":2}, "x":{}, "8":{"id":"eight"}},
  "loadedHelps":{"5000000001":{"id":5000000001,"msgId":"1234567_8","rep1":7,"rep3":9},
                 "7":{"id":7,"rep1":1,"rep2":2,"rep3":3,"rep4":4,"rep5":5}}},
  "serverTime":1000,"history":[
  {"id":"3","type":4,"msg":{"id":5000000001,"msgId":"1234567_8"}}, {"id":"2","type":4,"msg":{"id":7}},
  {"id":"broken","fid":[]}, {"id":"1","fid":5000000001,"from":"Ida","msg":"hello"}]})";

TEST(SocialRecords, SkipInvalidDataOfAJoinedTeam) {
  const JoinData data(Json(team));
  const Team& joined = data.CurrentTeam;
  ASSERT_EQ(joined.Members.size(), 2u);
  EXPECT_EQ(joined.Members.at(7).HelpCount, 0) << "lives count for one week";
  EXPECT_EQ(joined.Members.at(5000000001).HelpCount, 2);
  EXPECT_EQ(joined.Manager, 5000000001);
  EXPECT_EQ(joined.Desc, "cut off ");
  ASSERT_EQ(data.Messages.size(), 2u);
  EXPECT_EQ(data.Messages[0].LifeRequest.HelpsCount, 2) << "the request must be up to date";
  EXPECT_EQ(data.Messages[0].LifeRequest.MsgOrder(), 123456) << "the time without its last digit";
  EXPECT_EQ(data.Messages[1].Message, "hello");
}

TEST(SocialRecords, DescribeTheEventsInTheChat) {
  const auto line = [](const char* json) { return ChatMessage(Json(json)); };
  EXPECT_EQ(line(R"({"type":9,"msg":{"user":{"id":1,"nick":"Bo {1}"},"kickerName":"Ida"}})").Message,
            "\u200EBo {1} was removed by Ida.");
  EXPECT_EQ(line(R"({"type":"7","msg":{"id":1,"nick":"Bo"}})").Message, "Bo joined the team.");
  EXPECT_EQ(line(R"({"type":8,"msg":5000000001})").HelperId, 5000000001) << "the new leader";
  EXPECT_EQ(line(R"({"type":10})").Type, ChatMessageType::Unknown);
}

TEST(SocialRecords, ShowTheAgeOfAMessage) {
  engine::FakeClock clock;
  ChatMessage old;
  old.ReceivedDate = clock.UtcSeconds();
  EXPECT_EQ(old.DateAsAgoText(), "");
  clock.Advance(3600);
  EXPECT_EQ(old.DateAsAgoText(), "1 h ago");
  clock.Advance(86400 + 60);
  EXPECT_EQ(old.DateAsAgoText(), "1 d 1 h ago");
  engine::SetLanguage("ja");
  EXPECT_EQ(old.DateAsAgoText(), "1日1時間前");
  engine::SetLanguage("en");
}

struct SocialTeamTest : testing::Test {
  SocialTeamTest() {
    game.LogIn();
    game.Hub().JoinEnded.Subscribe([this](bool joined, const SocialError& error) {
      JoinResults += joined ? "joined" : "failed";
      if (error.ErrorNo) JoinResults += " with error " + std::to_string(error.ErrorNo);
      JoinResults += ". ";
    });
  }
  void Join() {
    game.Hub().JoinToTeam(106, {JoinReason::JOIN});
    game.Server.Emit("response-join-team", "null," + std::string(team));
    game.TakeReceivedEvents();
  }
  bool IsWheelShown() const { return game.Map.At("Pages/Social/Content/Loading").Active(); }

  int Coins() const { return game.Player.Inventory.GetItemAmount(InventoryItemType::Coins); }

  support::SocialFixture game;
  std::string JoinResults;  // the results of all requests to join a team
};

TEST_F(SocialTeamTest, JoiningAndLosingATeamUpdatesTheWholeGame) {
  const std::string otherRequest = JoinTeamAction::GenerateIsPendingKey(103);
  game.Player.Once.CompleteKey(otherRequest);  // the player has also asked to join another team
  Join();
  EXPECT_EQ(JoinResults, "joined. ");
  EXPECT_EQ(game.Hub().State(), SocialState::JoinedToTeam);
  EXPECT_EQ(game.Player.User.TeamId(), 106);
  EXPECT_EQ(game.Player.User.TeamName(), "Ducks");
  EXPECT_TRUE(game.Player.FastProperties.IsInSocialTeam());
  EXPECT_FALSE(game.Player.Once.IsCompleted(otherRequest));
  ASSERT_EQ(TeamChangeCommand::TeamChangedActionList().size(), 1u);

  game.Server.Emit("do-be-kicked", R"({"id":7,"nick":"Zoë","teamId":0})");
  EXPECT_EQ(game.Hub().State(), SocialState::NotJoinedToAnyTeam);
  EXPECT_EQ(game.Player.User.TeamId(), 0);
  EXPECT_EQ(TeamChangeCommand::TeamChangedActionList().back().action, TeamChangeCommand::Leave);
  game.Server.Emit("do-be-kicked", R"({"id":7})");
  EXPECT_EQ(TeamChangeCommand::TeamChangedActionList().size(), 2u);
}

TEST_F(SocialTeamTest, ChangesAmongTheMembersAreApplied) {
  Join();
  game.Report(TeamEvent::Joined, R"({"id":9,"nick":"Bo"})");
  game.Report(TeamEvent::CameOnline, R"({"id":9,"nick":"Bo"})");
  game.Report(TeamEvent::BecameLeader, "9");
  EXPECT_EQ(game.Session().JoinedTeam->Count, 3);
  EXPECT_EQ(game.Session().JoinedTeam->Manager, 9);
  EXPECT_EQ(game.Session().OnlineUsers.size(), 1u);
}

TEST_F(SocialTeamTest, APlayerAcceptedByTheLeaderJoinsTheTeam) {
  game.Server.Emit("do-inform-can-join", "106");
  EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-join-team",106,61])");
}

// The game server may receive the join and the leave together, so the leave must come last.
TEST_F(SocialTeamTest, APlayerWhoWasKickedOutWhileOfflineHasLeftTheTeam) {
  Join();
  game.Server.End(engine::SocketError::ConnectionLost);
  game.LogIn();
  EXPECT_EQ(game.Player.User.TeamId(), 0);
  ASSERT_EQ(TeamChangeCommand::TeamChangedActionList().size(), 2u);
  EXPECT_EQ(TeamChangeCommand::TeamChangedActionList().back().action, TeamChangeCommand::Leave);
}

// Lives and teams received through the old connection belong to the previous account.
TEST_F(SocialTeamTest, ALogoutEndsTheConnectionOfTheAccount) {
  ::support::FakeGameServer server;
  server.Reply(wire::MessageTypes::SYNC_FULL_MSG,
               wire::SyncFullResponseMessage{.inventory = wire::InventoryMetaData{}});
  NetworkHelper::Connected = true;
  Join();
  game.Player.User.AddOldUser(8, "guest");
  const uint64_t connection = game.Server.Newest().Number;
  LoginUtils::StartLogout();
  ASSERT_TRUE(game.WaitUntil([&] {
    if (!server.Next().messages.empty()) server.Respond();
    return game.Player.User.UserId == 8;
  }));
  EXPECT_NE(game.Server.Newest().Number, connection);
}

// After a reconnect, the game may learn of a team that the player joined long ago on another phone.
TEST_F(SocialTeamTest, OnlyJoinsByChoiceAreReportedToAnalytics) {
  const auto joins = [] {
    EventSender::Dispose();
    return std::ranges::count(EventSender::CachedEvents(), "TeamJoin", &EventSender::CachedEvent::n);
  };
  Join();
  game.Player.User.UpdateUserTeam(0, "", 0);
  game.Server.End(engine::SocketError::ConnectionLost);
  game.LogIn(R"({"id":7,"nick":"Zoë","teamId":106})");
  game.Server.Emit("response-join-team", "null," + std::string(team));
  EXPECT_EQ(game.Player.User.TeamId(), 106);
  EXPECT_EQ(joins(), 1);
}

// If the requests about events arrived first, the game server would send the old team's chest and tournament.
TEST_F(SocialTeamTest, TheGameServerReceivesTheTeamChangeFirst) {
  ::support::FakeGameServer server;
  EventDataHelper::Instance()->UpdateEventsFromBackend(
      {support::EventFixture::Event(1, GeneralEventManager::TEAM_CHEST),
       support::EventFixture::Event(2, GeneralEventManager::TEAM_TOURNAMENT)});
  Join();
  EXPECT_EQ(server.NextCommands(),
            (std::vector{wire::MessageTypes::TEAM_CHANGE_MSG, wire::MessageTypes::TC_STATUS_MSG,
                         wire::MessageTypes::TT_STATUS_MSG}));
}

TEST_F(SocialTeamTest, TheScoresOfNewMembersAreRequestedTogether) {
  Join();
  game.Advance(0.1);  // sends the requests about the new team before there is a server
  ::support::FakeGameServer server;
  ServerInfoDataHelper::Instance()->MaxLevel = 60;  // only players who have won this level have a score
  game.Report(TeamEvent::CameOnline, R"({"id":5000000001,"maxLevelReached":61})");  // a member already
  game.Report(TeamEvent::WasAccepted, R"({"id":9,"maxLevelReached":61})");
  game.Report(TeamEvent::Joined, R"({"id":10,"maxLevelReached":61})");
  ASSERT_TRUE(game.WaitUntil([&] { return !server.Requests().empty(); }));
  EXPECT_EQ(server.NextCommands(), (std::vector{wire::MessageTypes::CL_USER_SCORES_MSG}));
  EXPECT_EQ(server.Body<wire::ClUserScoresMessage>().idList, (std::vector<int64_t>{9, 10}));
  server.Reply(wire::MessageTypes::CL_USER_SCORES_MSG,
               wire::ClUserScoresResponseMessage{{{.id = "9", .nickname = "", .score = 3}}});
  server.Respond();
  EXPECT_EQ(game.Session().JoinedTeam->Members.at(9).CLScore, 3);
}

TEST_F(SocialTeamTest, EveryRequestToJoinEnds) {
  const struct {
    const char *What, *Response, *JoinResults;
    int Requests;  // including retries
  } cases[] = {
      {"full", R"({"errNo":3003})", "failed with error 3003. ", 1},
      {"the leader is asked", R"({"errNo":3004})", "failed with error 3004. ", 1},
      {"a higher level is required", R"({"errNo":3015,"level":100})", "failed with error 3015. ", 1},
      {"the server has an older level", R"({"errNo":3015,"level":61})", "failed. ", 4},
      {"a success without a team", "null,null", "failed. ", 1},
      {"an invalid team", R"(null,{"team":{"id":"x"}})", "failed. ", 1},
      {"an error without a number", R"({"errNo":{}})", "failed. ", 1},
      {"no response", nullptr, "failed. ", 1},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.What);
    JoinResults.clear();
    game.Advance(0.1);
    if (!game.Session().IsReady()) game.LogIn();  // if the result is unknown, the game reconnects
    game.TakeReceivedEvents();
    game.Hub().JoinToTeam(106, {JoinReason::JOIN});
    game.Hub().JoinToTeam(107, {JoinReason::JOIN});  // ignored, because the first request is pending
    game.Advance(0.2);
    EXPECT_TRUE(IsWheelShown());
    std::string events;
    for (int i = 0; i < 10 && JoinResults.empty(); ++i) {
      events += game.TakeReceivedEvents();
      if (c.Response) game.Server.Emit("response-join-team", c.Response);
      for (int second = 0; second < 3 && JoinResults.empty(); ++second) {
        game.Server.Ping();
        game.Advance(1);
      }
    }
    EXPECT_EQ(JoinResults, c.JoinResults);
    EXPECT_EQ(CountEvents(events, "request-join-team"), c.Requests);
    EXPECT_FALSE(IsWheelShown());
  }
}

// The server has processed the request, but its response was lost.
TEST_F(SocialTeamTest, AReconnectShowsTheResultOfALostResponse) {
  const uint64_t connection = game.Server.Newest().Number;
  game.Hub().JoinToTeam(106, {JoinReason::JOIN});
  game.WaitUntil([this] { return !JoinResults.empty(); });
  EXPECT_EQ(JoinResults, "failed. ");
  game.WaitForConnection();
  ASSERT_NE(game.Server.Newest().Number, connection);
  game.LogIn(R"({"id":7,"nick":"Zoë","teamId":106})");
  game.Advance(0.5);
  game.Server.Emit("response-join-team", "null," + std::string(team));
  EXPECT_EQ(game.Hub().State(), SocialState::JoinedToTeam);
}

TEST_F(SocialTeamTest, ANewTeamIsPaidForOnceEvenIfTheResponseIsLost) {
  struct Case {
    const char *What, *Leader;
    bool IsResponseReceived, IsPaid;
  };
  const int price = SalesData::TeamCreate->CostInCoins;
  for (const Case& testCase :
       {Case{"the response arrives", "7", true, true},
        {"the response is lost", "7", false, true},
        {"the request is lost, and the player joins another team", "8", false, false}}) {
    SCOPED_TRACE(testCase.What);
    game.Player.Inventory.SetItemAmount(InventoryItemType::Coins, 500, false, false);
    game.Hub().RequestCreateTeam("Ducks", "", "", 0, false);
    if (testCase.IsResponseReceived) game.Server.Emit("response-create-team", "null,106");
    for (int i = 0; i < 2; ++i) {
      game.Server.End(engine::SocketError::ConnectionLost);
      game.LogIn(R"({"id":7,"nick":"Zoë","teamId":106})");
      game.Server.Emit("response-join-team", R"(null,{"team":{"id":106,"name":"Ducks","manager":)" +
                                                 std::string(testCase.Leader) + "}}");
    }
    EXPECT_EQ(game.Player.User.TeamId(), 106);
    EXPECT_EQ(Coins(), testCase.IsPaid ? 500 - price : 500);
    game.Server.Emit("do-be-kicked", R"({"id":7,"nick":"Zoë","teamId":0})");
  }
}

// Right after the player has returned to the game, the form stays visible when the connection is lost.
TEST_F(SocialTeamTest, ANewTeamIsPaidForOnceEvenIfThePlayerTapsAgainDuringAReconnect) {
  game.Player.Inventory.SetItemAmount(InventoryItemType::Coins, 500, false, false);
  game.Hub().RequestCreateTeam("Ducks", "", "", 0, false);
  game.Server.Emit("response-create-team", "null,106");
  game.Server.End(engine::SocketError::ConnectionLost);
  game.Hub().RequestCreateTeam("Ducks", "", "", 0, false);
  game.LogIn(R"({"id":7,"nick":"Zoë","teamId":106})");
  game.Advance(0.1);
  game.Server.Emit("response-join-team", R"(null,{"team":{"id":106,"name":"Ducks","manager":7}})");
  EXPECT_EQ(Coins(), 500 - SalesData::TeamCreate->CostInCoins);
  EXPECT_FALSE(IsWheelShown());
}

// The player was kicked out while the game asked whether they want to leave.
TEST_F(SocialTeamTest, ARequestToLeaveEndsAtOnceIfThePlayerIsInNoTeam) {
  Join();
  game.Server.Emit("do-be-kicked", R"({"id":7,"nick":"Zoë","teamId":0})");
  const uint64_t connection = game.Server.Newest().Number;
  game.Hub().RequestLeaveTeam();
  EXPECT_FALSE(game.WaitUntil([&] { return game.Server.Newest().Number != connection; }))
      << "the game must not wait for a response, and then reconnect";
}

// The disk is full when the game stores the report, and has room again right afterwards.
TEST_F(SocialTeamTest, ATeamIsReportedToTheGameServerByTheNextLoginIfTheDiskWasFull) {
  ::support::ExpectFailures(1);
  game.Player.Database.ExecuteQuery(
      "create temp trigger full before insert on simple_properties when new.pkey like 'TeamChangeList%' "
      "begin select raise(abort, 'disk full'); end");
  Join();
  game.Player.Database.ExecuteQuery("drop trigger full");
  Join();
  ASSERT_EQ(TeamChangeCommand::TeamChangedActionList().size(), 1u);
  EXPECT_EQ(TeamChangeCommand::TeamChangedActionList()[0].teamId, 106);
}

TEST_F(SocialTeamTest, ANewTeamIsJoinedAndPaidForLaterIfTheDiskIsFull) {
  ::support::ExpectFailures();
  game.Player.User.WriteToDb();
  game.Player.Inventory.SetItemAmount(InventoryItemType::Coins, 500, false, false);
  game.Hub().RequestCreateTeam("Ducks", "", "", 0, false);
  game.TakeReceivedEvents();
  game.Player.Database.ExecuteQuery("pragma query_only = 1");
  game.Server.Emit("response-create-team", "null,106");
  game.Advance(0.1);
  EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-join-team",106,61])");
  game.Player.Database.ExecuteQuery("pragma query_only = 0");
  EXPECT_EQ(Coins(), 500);
  game.Server.Emit("response-join-team", R"(null,{"team":{"id":106,"name":"Ducks","manager":7}})");
  EXPECT_EQ(Coins(), 500 - SalesData::TeamCreate->CostInCoins);
}

// The server may already have the nickname, so the player isn't asked for it again.
TEST_F(SocialTeamTest, TheGameReconnectsIfTheResponseToANicknameIsLost) {
  game.Session().CurrentSocialUser.reset();
  game.Hub().JoinToTeam(106, {JoinReason::JOIN});
  game.Map.WaitForDialog("SocialCreateUserDialog");
  game.Session().UserModule.RequestCreateUser("Zoë");
  DialogManager::Instance()->CloseCurrentDialog();
  const uint64_t connection = game.Server.Newest().Number;
  game.WaitUntil([this] { return !JoinResults.empty(); });
  EXPECT_EQ(JoinResults, "failed. ");
  game.WaitForConnection();
  EXPECT_NE(game.Server.Newest().Number, connection);
}

TEST_F(SocialTeamTest, AConnectionLossEndsRequestsAndSendsNothingTwice) {
  game.Hub().JoinToTeam(106, {JoinReason::JOIN});
  game.Server.End(engine::SocketError::ConnectionLost);
  EXPECT_EQ(JoinResults, "failed. ");
  game.Hub().JoinToTeam(107, {JoinReason::JOIN});
  game.WaitForConnection();
  game.Server.AcceptConnection();
  game.Server.Emit("do-Authenticate-Result", R"(true,{"id":7,"nick":"Zoë","maxLevelReached":61})");
  game.Advance(0.1);
  EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-read-inbox"] ["request-join-team",107,61])");
}

TEST_F(SocialTeamTest, ALifeFromATeamMateArrivesOnce) {
  constexpr const char* life = R"(null,{"id":"17_1","mtype":1,"from":"Ida","fromId":5000000001})";
  game.Server.Emit("response-read-inbox", life);
  EXPECT_EQ(
      game.TakeReceivedEvents(),
      R"(["request-inbox-consumed",{"messageId":"17_1","fromId":"5000000001"}] ["request-read-inbox"])");
  EXPECT_EQ(game.Player.Inbox.GetCount(), 1);
  game.Player.Inbox.RemoveAll();  // the player takes the life
  game.Server.Emit("response-read-inbox", life);
  EXPECT_EQ(game.Player.Inbox.GetCount(), 0);
  EXPECT_EQ(
      game.TakeReceivedEvents(),
      R"(["request-inbox-consumed",{"messageId":"17_1","fromId":"5000000001"}] ["request-read-inbox"])");
}

TEST_F(SocialTeamTest, NoMessageInTheInboxBlocksTheNextOnes) {
  for (const char* item : {R"({"id":"1","mtype":2,"rejectedToTeam":106})",  // a rejection
                           R"({"id":"2","mtype":3,"ctype":1})",             // coins
                           R"({"id":"3","mtype":3,"ctype":"?"})",           // an unknown number of coins
                           R"({"id":"4","mtype":99})",                      // an unknown gift
                           R"({"mtype":1})"}) {                             // a life without an id
    game.Server.Emit("response-read-inbox", std::string("null,") + item);
    EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-read-inbox"])") << item;
  }
  for (int i = 0; i < 10; ++i) game.Server.Emit("response-read-inbox", R"(null,{"id":"5","mtype":2})");
  EXPECT_LT(CountEvents(game.TakeReceivedEvents(), "request-read-inbox"), 5)
      << "a repeated message must not be requested forever";
  game.Hub().RequestInbox();
  game.Server.Emit("response-read-inbox", R"(null,{"id":"5","mtype":2})");
  EXPECT_EQ(CountEvents(game.TakeReceivedEvents(), "request-read-inbox"), 2) << "each request starts afresh";
}

TEST_F(SocialTeamTest, EachMessagePaysCoinsOnce) {
  const int before = Coins(), prize = SalesData::TeamPrize->CostInCoins,
            thanks = SalesData::SocialHelp->CostInCoins;
  for (int i = 0; i < 3; ++i) {
    game.Server.Emit("response-read-inbox", R"(null,{"id":"17_1","mtype":3,"ctype":1})");
    game.Server.Emit("response-help-user", R"(null,{"id":9,"msgId":"17_1"})");
  }
  game.Server.Emit("response-read-inbox", R"(null,{"id":"18_1","mtype":3,"ctype":2})");  // no coins
  EXPECT_EQ(Coins(), before + prize + thanks);
  constexpr int morePrizes = 160;
  for (int i = 0; i < morePrizes; ++i)
    game.Server.Emit("response-read-inbox", R"(null,{"id":"1797987738422_)" + std::to_string(10000 + i) +
                                                R"(","mtype":3,"ctype":1})");
  EXPECT_EQ(Coins(), before + (1 + morePrizes) * prize + thanks);
  const auto known = SimpleDbPropertyDao::Instance()->FindValueByKey(std::string(KeyReceivedMessages) + "7");
  EXPECT_LT(known->size(), 3000u) << "the stored list must not grow forever";
}

// The player may have left the team or joined another one since the first response.
TEST_F(SocialTeamTest, ARepeatedResponseChangesNothing) {
  Join();
  game.Hub().RequestLeaveTeam();
  constexpr const char* left = R"(null,{"id":7,"nick":"Zoë","teamId":0})";
  game.Server.Emit("response-leave-team", left);
  game.Server.Emit("response-join-team", "null," + std::string(team));
  EXPECT_EQ(game.Player.User.TeamId(), 0);
  game.Hub().JoinToTeam(107, {JoinReason::JOIN});
  game.Server.Emit("response-join-team", "null," + std::string(team));
  EXPECT_EQ(game.Player.User.TeamId(), 0);
  game.Server.Emit("response-join-team", R"(null,{"team":{"id":107,"name":"Owls"}})");
  game.Server.Emit("response-leave-team", left);
  game.Server.Emit("response-create-user", left);
  EXPECT_EQ(game.Player.User.TeamId(), 107);
  EXPECT_EQ(game.Session().CurrentSocialUser->TeamId, 107);
}

TEST_F(SocialTeamTest, ARequestWaitingForTheConnectionIsCancelledIfTheAccountChanges) {
  game.Server.End(engine::SocketError::ConnectionLost);
  game.Hub().JoinToTeam(106, {JoinReason::JOIN});
  FbConnectAndLinkServices::SwitchUser(8, "token", {}, {});
  EXPECT_EQ(JoinResults, "failed. ");
  game.LogIn(R"({"id":8,"nick":"Bo"})");
  game.Advance(0.5);
  EXPECT_EQ(game.TakeReceivedEvents(), "");
}

TEST_F(SocialTeamTest, TheMembersOfAnyTeamAreSorted) {
  std::string results;
  const auto onMembers = [&results](bool success, const std::vector<TeamMember>& members) {
    results += success ? "members:" : "failed";
    for (const TeamMember& member : members) results += " " + member.Nick;
    results += ". ";
  };
  game.Session().TeamModule.RequestTeamMembers(106, onMembers);
  game.Server.Emit("response-team-members", R"(null,{"teamId":107,"members":[{"nick":"other"}]})");
  game.Server.Emit("response-team-members",
                   R"(null,{"teamId":106,"members":[{"nick":"Bo","maxLevelReached":5},{"id":"?"},
                      {"nick":"Ida","maxLevelReached":"50"}]})");
  game.Session().TeamModule.RequestTeamMembers(106, onMembers);
  game.Reject("team-members", TeamError::Other, R"("teamId":106)");
  EXPECT_EQ(results, "members: Ida Bo. failed. ");
}

TEST_F(SocialTeamTest, ChatMessagesAreSentWithoutMarkup) {
  Join();
  game.Hub().SendChatMessage("<b></b> ");
  game.Hub().SendChatMessage("<b>hi</b> 1 < 2");
  EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-msg","hi 1 < 2"])");
}

}  // namespace
}  // namespace game
