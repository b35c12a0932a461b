// Tests that use the team page the way a player would.
#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

#include "analytics/event_sender.h"
#include "data/inventory_item_type.h"
#include "data/tessary_date_time.h"
#include "engine/camera.h"
#include "engine/keyboard.h"
#include "engine/label.h"
#include "engine/null_renderer.h"
#include "engine/painter.h"
#include "engine/sprite.h"
#include "engine/texts.h"
#include "engine/touch.h"
#include "map/ranking/leaderboard_page_controller.h"
#include "shell/constants.h"
#include "shell/object_pool.h"
#include "social/bad_word_filter.h"
#include "social/chat_tab.h"
#include "social/dialogs/social_select_badge_dialog.h"
#include "social/dialogs/team_info_join_dialog.h"
#include "social/join_team_action.h"
#include "social/page/help_entry.h"
#include "social/page/joined_container.h"
#include "social/page/not_joined_container.h"
#include "social/page/team_entry.h"
#include "social/team_change_command.h"
#include "store/billing_facade.h"
#include "store/sales_data.h"
#include "support/event_fixture.h"
#include "support/expect_failures.h"
#include "support/social_fixture.h"
#include "support/strange_text.h"
#include "ui/input_field.h"
#include "ui/player_row.h"
#include "ui/vertical_scroll_controller.h"

namespace game {
namespace {

struct TeamPageTest : testing::Test {
  TeamPageTest() {
    game.Map.Pages().SlideToPosition(1);
    game.Advance(0.6);
    game.LogIn();
  }
  void Join(int64_t id = 106) {
    game.Hub().JoinToTeam(id, {JoinReason::JOIN});
    RespondToJoin(id);
    game.Advance(0.1);
    game.TakeReceivedEvents();
  }
  // Responds to a join request. The player becomes the leader of a team of three.
  void RespondToJoin(int64_t id, const std::string& history = "") {
    game.Server.Emit("response-join-team", R"(null,{"team":{"id":)" + std::to_string(id) +
                                               R"(,"name":"Ducks","count":3,"manager":7,"level":50,
      "loadedUsers":{"7":{"id":7,"nick":"Zoë","maxLevelReached":61}, "8":{"id":8,"nick":"Bo","maxLevelReached":300},
                     "9":{"id":9,"nick":"Ida","maxLevelReached":90}}},"serverTime":1000,"history":[)" +
                                               history + "]}");
  }
  // Joins a team, then starts switching to team 101.
  void BeginTeamChange() {
    Join();
    wire::GetTeamInfoResponseMessage info;
    info.teamInfo = wire::TeamInfo{.id = 101, .name = "Owls", .count = 3};
    TeamInfoJoinDialog::ShowTeamInfoFromParent(101, JoinReason::REF_SEARCH, info);
    game.Advance(0.8);
    game.Map.Press("Join");
    game.Advance(0.5);
    EXPECT_EQ(game.Map.Front(), "SocialChangeTeamDialog");
    game.Map.Press("Buttons/Yes");
    EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-leave-team"])");
  }
  void Say(int64_t from, const std::string& text, std::string id = "") {
    if (id.empty()) id = "line" + std::to_string(++_lines);
    game.Server.Emit("do-show-message", R"({"id":")" + id + R"(","fid":)" + std::to_string(from) +
                                            R"(,"from":"Bo","type":0,"msg":")" + text + "\"}");
  }
  // Sends a member's request for lives as a chat line. `helps`: number of lives already given. If `dependant`
  // is the id of an earlier request, the line instead reports that a member has given a life for it.
  void SendLifeRequest(int64_t from, const std::string& line, int helps = 0, const char* dependant = "") {
    std::string request = R"({"id":)" + std::to_string(from) + R"(,"from":"Bo","msgId":")" + line + "00_1\"";
    for (int i = 1; i <= helps; ++i)
      request += ",\"rep" + std::to_string(i) + "\":" + std::to_string(100 + i);
    request += "}";
    game.Server.Emit("do-show-message", *dependant
                                            ? R"({"id":"h","type":5,"dependant":")" + std::string(dependant) +
                                                  R"(","msg":{"lifeRequest":)" + request +
                                                  R"(,"helperNick":"Ida","helper":9}})"
                                            : R"({"id":")" + line + R"(","type":4,"msg":)" + request + "}");
  }
  const std::vector<ChatScrollController::Row>& Rows() const {
    return ChatTab::Instance()->CurrentScrollController->GetEntries();
  }
  engine::Node& Page(const std::string& path) const { return game.Map.At("Pages/Social/Content/" + path); }
  void Tap(const std::string& path) const { game.Map.Tap("Pages/Social/Content/" + path); }
  void Write(const std::string& path, std::string_view text) {
    Tap(path);
    engine::Keyboard::Instance().Type(text);
    game.Advance(0.05);
  }
  void Touch(engine::TouchPhase phase, engine::Vec2 world) {
    const engine::Vec2 place = engine::Camera::FromBackToFront().front()->ToScreen(world);
    engine::Input::Instance().ReportTouch(0, phase, place);
    game.Map.Step();
  }
  std::string Toast() const { return game.Map.TextAt("Toast/Message/Text"); }

  support::SocialFixture game;

 private:
  int _lines = 0;
};

// --- Chat ---

TEST_F(TeamPageTest, MessagesAreLimitedInLengthAndHiddenIfTheChatIsOff) {
  Join();
  Say(8, std::string(600, 'a'));
  EXPECT_EQ(Rows()[0]->Message->Message.size(), 512u);
  std::string lines;
  for (int i = 0; i < 30; ++i) lines += "line\\n";
  Say(8, lines);
  EXPECT_FLOAT_EQ(Rows()[1]->Height, 17 * 0.45f + 1.4f);
  for (int i = 0; i < 3; ++i) Say(8, "you <b>shit</b>, 🫩", "told three times");
  EXPECT_EQ(Rows().size(), 3u);
  EXPECT_EQ(Rows()[2]->Text, "you <b>shit</b>, 🫩");
  EXPECT_GT(Rows()[2]->Offset, Rows()[1]->Offset + Rows()[1]->Height);

  // Hidden messages have no row. They return when the player switches the chat on again.
  game.Server.Emit("do-show-message", R"({"id":"9","type":6,"msg":{"id":8,"nick":"Bo"}})");
  EXPECT_EQ(Rows().size(), 3u);
  game.Player.Settings.SetChatEnabled(false);
  game.Server.Emit("do-show-message", R"({"id":"10","type":1,"msg":{"id":9,"nick":"Ida"}})");
  ChatTab::Instance()->RefreshChatMessages();
  game.Map.Step();
  ASSERT_EQ(Rows().size(), 1u);
  EXPECT_EQ(Rows()[0]->Text, "Ida left the team.");
  game.Player.Settings.SetChatEnabled(true);
  ChatTab::Instance()->RefreshChatMessages();
  game.Map.Step();
  EXPECT_EQ(Rows().size(), 4u);
}

TEST_F(TeamPageTest, AnyTextCanBeShownAsAMessage) {
  Join();
  std::mt19937 random(1);
  engine::NullRenderer screen;
  engine::Painter painter(screen);
  for (int line = 1, end = std::getenv("BRISKLET_LONG") ? 20'000 : 50; line <= end; ++line) {
    std::string text = ::support::StrangeText(random);
    for (char& c : text)
      if (uint8_t(c) < ' ' || c == '"' || c == '\\') c = '.';
    const std::string id = std::to_string(line);
    game.Server.Emit("do-show-message", R"({"id":")" + id + R"(","fid":8,"from":")" + text +
                                            R"(","type":0,"msg":"x)" + text + "\"}");
    game.Map.Step();
    painter.Draw();
    ASSERT_TRUE(!Rows().empty() && Rows().back()->Message->Id == id) << testing::PrintToString(text);
  }
}

TEST_F(TeamPageTest, TheAgeOfAVisibleMessageIsUpdated) {
  Join();
  game.Server.Emit("do-show-message", R"({"id":"1","fid":8,"type":0,"msg":"hi","date":)" +
                                          std::to_string(game.Clock.UtcSeconds()) + "}");
  game.Clock.Advance(3600);
  game.Advance(1);
  EXPECT_EQ(Rows()[0]->Node->Get<DynamicChatEntry>()->TimeLeftText->Text(), "1 h ago");
}

TEST_F(TeamPageTest, ALongChatHasFewNodesAndALimitedLength) {
  Join();
  for (int i = 0; i < 3000; ++i) {
    Say(i % 3 ? 8 : 9, "line " + std::to_string(i), std::to_string(i));
    if (i % 50 == 0) game.Map.Step();
  }
  game.Advance(1);
  EXPECT_LE(Rows().size(), 1100u);
  EXPECT_EQ(Rows().back()->Text, "line 2999");
  EXPECT_TRUE(Rows().back()->Node) << "the list must scroll to new messages";
  EXPECT_LT(ObjectPool::Current().CountSpawned(*ChatTab::Instance()->OtherFriendBubblePrefab), 12);
  // New messages don't scroll the list while the player is reading older ones.
  auto& list = *ChatTab::Instance()->CurrentScrollController;
  list.SetLocalPos(500);
  const auto read = std::ranges::find_if(Rows(), [](const auto& row) { return bool(row->Node); });
  const float before = (*read)->Node->WorldPosition().y;
  const auto row = *read;
  for (int i = 0; i < 100; ++i) Say(8, "more", "m" + std::to_string(i));
  game.Advance(0.5);
  ASSERT_TRUE(row->Node);
  EXPECT_NEAR(row->Node->WorldPosition().y, before, 0.05f);
}

TEST_F(TeamPageTest, ALongHistoryStartsWithTheNewestMessages) {
  std::string history;
  for (int i = 3000; i > 0; --i)
    history += (history.empty() ? "" : ",") +
               (R"({"id":")" + std::to_string(i) + R"(","fid":8,"from":"Bo","msg":"line )") +
               std::to_string(i) + "\"}";
  game.Hub().JoinToTeam(106, {JoinReason::JOIN});
  game.Advance(0.1);
  Say(8, "line 3000", "3000");  // sent while the history was in flight
  RespondToJoin(106, history);
  game.Map.Step();
  EXPECT_LT(Rows().size(), 30u);
  ASSERT_EQ(Rows().back()->Text, "line 3000");
  EXPECT_TRUE(Rows().back()->Node);
  auto& list = *ChatTab::Instance()->CurrentScrollController;
  list.SetLocalPos(list.Content->Position().y - 3);
  const float before = Rows().back()->Node->WorldPosition().y;
  game.Advance(3);
  EXPECT_EQ(Rows().size(), 1000u);
  EXPECT_NEAR(Rows().back()->Node->WorldPosition().y, before, 0.05f);
}

TEST_F(TeamPageTest, TheNewestMessageStaysVisibleWhenAFoldablePhoneIsOpened) {
  engine::Camera::SetWindowSize({1080, 2640});
  game.Map.Step();
  Join();
  for (int i = 0; i < 6; ++i) Say(8, "hi");
  game.Advance(1);
  engine::Camera::SetWindowSize({1768, 2208});
  game.Advance(0.1);
  const auto& list = *ChatTab::Instance()->CurrentScrollController;
  EXPECT_GT(list.GetScrollPosition(0), 0) << "the messages must not all fit on the screen";
  EXPECT_TRUE(list.IsAtBottom(0.1f));
  engine::Camera::SetWindowSize({1080, 1920});
}

TEST_F(TeamPageTest, PagesCanBeSwipedEvenIfTheChatDisappearsDuringATouch) {
  Join();
  for (int i = 0; i < 40; ++i) Say(8, "line", std::to_string(i));
  game.Advance(0.5);
  const auto drag = [&](engine::Vec2 movement) {
    Touch(engine::TouchPhase::Began, {0, 0});
    for (int i = 1; i <= 10; ++i) Touch(engine::TouchPhase::Moved, movement * float(i));
    game.Server.Emit("do-be-kicked", R"({"id":7,"nick":"Zoë","teamId":0})");
    Touch(engine::TouchPhase::Ended, movement * 10.0f);
    game.Advance(1);
  };
  drag({0, -0.4f});
  EXPECT_EQ(game.Map.Pages().CurrentSlideNo(), 1);
  drag({0.7f, 0});
  EXPECT_EQ(game.Map.Pages().CurrentSlideNo(), 0);
}

TEST_F(TeamPageTest, ThePageStaysWhileTheChatIsDragged) {
  Join();
  for (int i = 0; i < 40; ++i) Say(8, "line", std::to_string(i));
  game.Advance(0.5);
  const float before = game.Map.At("Pages").Position().x;
  Touch(engine::TouchPhase::Began, {0, 0});
  for (int i = 1; i <= 10; ++i) Touch(engine::TouchPhase::Moved, {0, -0.2f * float(i)});
  for (int i = 1; i <= 10; ++i) Touch(engine::TouchPhase::Moved, {0.7f * float(i), -2});
  EXPECT_EQ(game.Map.At("Pages").Position().x, before);
  Touch(engine::TouchPhase::Ended, {7, -2});
  game.Advance(1);
  EXPECT_EQ(game.Map.Pages().CurrentSlideNo(), 1);
}

TEST_F(TeamPageTest, RequestsForLivesAreUpdatedUntilTheyEnd) {
  Join();
  SendLifeRequest(8, "1");
  SendLifeRequest(8, "2");
  ASSERT_EQ(Rows().size(), 1u) << "only the newest request of a player is shown";
  game.Advance(0.5);
  auto& entry = *Rows()[0]->Node->Get<HelpEntry>();
  EXPECT_TRUE(entry.HelpButtonActive->Active());
  entry.HelpClicked();
  EXPECT_FALSE(HelpEntry::CanBeHelped(*Rows()[0]));
  EXPECT_EQ(game.TakeReceivedEvents(),
            R"(["request-help-user",8,")" + std::string(Constants::ClientVersion) + R"("])");
  SendLifeRequest(8, "2", 2, "2");
  EXPECT_EQ(entry.HelpCountsText->Text(), "2/5");
  EXPECT_FALSE(entry.HelpButtonActive->Active()) << "the life given by the player is still in flight";
  SendLifeRequest(8, "2", 5, "2");
  game.Advance(1.5);
  EXPECT_TRUE(Rows().empty());

  SendLifeRequest(9, "3");
  game.Server.Emit("do-show-message", R"({"id":"4","type":1,"msg":{"id":9,"nick":"Ida"}})");
  ASSERT_EQ(Rows().size(), 1u) << "the request of a former member must disappear";
  EXPECT_EQ(Rows()[0]->Text, "Ida left the team.");
}

TEST_F(TeamPageTest, ARefusedLifeCanBeGivenLater) {
  Join();
  SendLifeRequest(8, "1");
  game.Advance(0.5);
  auto& entry = *Rows()[0]->Node->Get<HelpEntry>();
  entry.HelpClicked();
  EXPECT_FALSE(entry.HelpButtonActive->Active());
  game.Server.Emit("response-help-user", R"({"errNo":3016,"userId":8,"time":90000})");
  EXPECT_TRUE(entry.HelpButtonActive->Active());
}

TEST_F(TeamPageTest, ThePlayerCanWriteMessagesAndAskForLives) {
  Join();
  const auto write = [&](const char* line) {
    Tap("Joined/Chat/Bottom/Type");
    game.Advance(0.1);
    engine::Keyboard::Instance().Type(line);
    game.Advance(0.1);
    Tap("Joined/Chat/Bottom/Write/Send");
    game.Advance(0.1);
    EXPECT_FALSE(Page("Joined/Chat/Bottom/Write").ActiveSelf());
    return game.TakeReceivedEvents();
  };
  EXPECT_EQ(write("Hi <b>all</b>"), R"(["request-msg","Hi all"])");
  EXPECT_EQ(write("  "), "");
  Tap("Joined/Chat/Bottom/Ask");
  EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-ask-help"])");
  game.Advance(1.2);
  EXPECT_EQ(Page("Joined/Chat/Bottom/Wait/Time").Get<engine::Label>()->Text(), "3h 59m");
  game.Server.Emit("response-ask-help", R"({"errNo":1})");
  EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-show-my-help"])");
  game.Server.Emit("response-show-my-help", R"({"errNo":4007,"serverTime":1000,"time":3000})");
  game.Advance(2.5);
  EXPECT_TRUE(Page("Joined/Chat/Bottom/Ask").Active());
  EXPECT_EQ(game.Map.TextAt("BottomPanel/Social/AskLife/Count"), "1");
  for (int i = 0; i < 10; ++i) game.Player.Inbox.AddEntry("Bo", std::to_string(i), 8, 0);
  Tap("Joined/Chat/Bottom/Ask");
  EXPECT_EQ(game.TakeReceivedEvents(), "");
  game.Server.End(engine::SocketError::ConnectionLost);
  game.Advance(1);
  EXPECT_EQ(game.Map.TextAt("BottomPanel/Social/AskLife/Count"), "0");
}

TEST_F(TeamPageTest, InCashModeThePlayerCantAskForLives) {
  game.Player.Lives.SetDefaultData(3, 600);
  Join();
  for (const char* time : {"2000", "0"}) {
    game.Server.Emit("response-show-my-help",
                     R"({"errNo":4007,"serverTime":0,"time":)" + std::string(time) + "}");
    game.Advance(0.1);
    EXPECT_FALSE(Page("Joined/Chat/Bottom/Ask").Active());
    EXPECT_FALSE(Page("Joined/Chat/Bottom/Wait").Active());
    EXPECT_EQ(game.Map.TextAt("BottomPanel/Social/AskLife/Count"), "0");
  }
  SendLifeRequest(8, "1");
  game.Advance(0.1);
  EXPECT_TRUE(game.Map.At("BottomPanel/Social/ChatHelp").Active()) << "the player can still help others";
}

TEST_F(TeamPageTest, AnUnsentMessageIsKeptWhenTheInputLineCloses) {
  Join();
  const auto write = [&](const char* text) {
    Tap("Joined/Chat/Bottom/Type");
    game.Advance(0.1);
    engine::Keyboard::Instance().Type(text);
    game.Advance(0.1);
  };
  write("Who");
  game.Map.Tap(engine::Vec2(0, 0));  // in the chat
  game.Advance(0.3);
  EXPECT_FALSE(Page("Joined/Chat/Bottom/Write").ActiveSelf());
  write(" has");
  engine::Keyboard::Instance().PressBack();
  game.Advance(0.1);
  EXPECT_FALSE(Page("Joined/Chat/Bottom/Write").ActiveSelf());
  write(" a life?");
  game.TakeReceivedEvents();
  Tap("Joined/Chat/Bottom/Write/Send");
  game.Advance(0.1);
  EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-msg","Who has a life?"])");
  write("Thanks");
  EXPECT_EQ(engine::Keyboard::Instance().Text, "Thanks") << "the previous message was sent";
}

TEST_F(TeamPageTest, AnUnsentMessageSurvivesAConnectionLoss) {
  Join();
  const auto write = [&](const char* text) {
    Tap("Joined/Chat/Bottom/Type");
    game.Advance(0.1);
    engine::Keyboard::Instance().Type(text);
    game.Advance(0.1);
  };
  write("Who has");
  game.Server.End(engine::SocketError::ConnectionLost);
  game.LogIn(R"({"id":7,"nick":"Zoë","teamId":106})");
  RespondToJoin(106);
  game.Advance(0.1);
  write(" a life");
  engine::Keyboard::Instance().Compose("?", 0);
  game.TakeReceivedEvents();
  Tap("Joined/Chat/Bottom/Write/Send");
  game.Advance(0.1);
  EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-msg","Who has a life?"])");
  write("Thanks");
  Say(8, "Have mine");
  game.Server.Emit("do-be-kicked", R"({"id":7,"nick":"Zoë","teamId":0})");
  EXPECT_TRUE(Rows().empty()) << "the messages belong to the old team";
  Join();
  write("Hello");
  EXPECT_EQ(engine::Keyboard::Instance().Text, "Hello") << "the unsent message was for another team";
  game.Server.End(engine::SocketError::ConnectionLost);
  game.LogIn();
  Join();
  write("Hi");
  EXPECT_EQ(engine::Keyboard::Instance().Text, "Hi") << "the player was kicked out in the meantime";
}

// The server received two of the three messages before the connection was lost, so only the third is sent
// again.
TEST_F(TeamPageTest, MessagesLostWithTheConnectionAreSentAgainAfterAReconnect) {
  Join();
  for (const bool playsALevel : {false, true}) {
    SCOPED_TRACE(playsALevel);
    const std::string ids = playsALevel ? "b" : "a";
    for (const char* line : {"one", "two", "three"}) game.Hub().SendChatMessage(line);
    Say(7, "one", ids + "1");
    if (playsALevel)
      game.Map.Loop.LoadScene("NewMapScene");
    else
      game.Server.End(engine::SocketError::ConnectionLost);
    game.Advance(1.1);
    game.Map.StepUntilSettled();
    game.Advance(0.1);
    game.LogIn(R"({"id":7,"nick":"Zoë","teamId":106})");
    RespondToJoin(106, R"({"id":")" + ids +
                           R"(2","fid":7,"msg":"two"},{"id":"0","fid":8,"msg":"three"},{"id":")" + ids +
                           R"(1","fid":7,"msg":"one"})");
    const std::string events = game.TakeReceivedEvents();
    EXPECT_NE(events.find(R"(["request-msg","three"])"), events.npos) << events;
    EXPECT_EQ(events.find("request-msg"), events.rfind("request-msg")) << events;
    Say(7, "three", ids + "3");
  }
}

// When the game has returned to the foreground, the player can write while the game is still rejoining the
// team.
TEST_F(TeamPageTest, AMessageWrittenWhileRejoiningTheTeamIsSentOnce) {
  Join();
  for (const bool paused : {true, false}) game.Map.Loop.Pause(paused);
  game.Server.End(engine::SocketError::ConnectionLost);
  game.LogIn(R"({"id":7,"nick":"Zoë","teamId":106})");
  Write("Joined/Chat/Bottom/Type", "Back again");
  Tap("Joined/Chat/Bottom/Write/Send");
  RespondToJoin(106);
  const std::string events = game.TakeReceivedEvents();
  EXPECT_NE(events.find("request-msg"), events.npos) << events;
  EXPECT_EQ(events.find("request-msg"), events.rfind("request-msg")) << events;
}

TEST_F(TeamPageTest, TheRankingShowsTheTeamAgainAfterAReconnect) {
  Join();
  game.Server.End(engine::SocketError::ConnectionLost);
  game.Map.Pages().SlideToPosition(2);
  game.Advance(0.6);
  LeaderboardPageController::Instance()->SelectTab(2);
  game.LogIn(R"({"id":7,"nick":"Zoë","teamId":106})");
  RespondToJoin(106);
  EXPECT_TRUE(game.Map.At("Pages/Leaderboard/Content/Friends/Alone/Own/Team").Active());
  EXPECT_FALSE(game.Map.At("Pages/Leaderboard/Content/Friends/Alone/Own/League").Active());
}

TEST_F(TeamPageTest, TheLeaderAcceptsPlayersAndRemovesMembers) {
  Join();
  game.Server.Emit("do-list-requests", R"([{"id":71,"nick":"Gus"},{"id":72,"nick":"Ana"}])");
  game.Advance(0.5);
  ASSERT_EQ(Rows().size(), 2u);
  for (int i = 0; i < 2; ++i) Rows()[0]->Node->Get<RequestToJoinEntry>()->Accepted();
  EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-accept-req",71] ["request-accept-req",72])");
  EXPECT_TRUE(Rows().empty()) << "each request can be answered only once";
  game.Server.Emit("response-accept-req", R"({"errNo":4007})");
  EXPECT_TRUE(Rows().empty()) << "Gus has joined another team";
  game.Server.Emit("response-accept-req", R"({"errNo":3003})");
  ASSERT_EQ(Rows().size(), 1u);
  EXPECT_EQ(Rows()[0]->Message->FromName, "Ana");
  EXPECT_EQ(Toast(), engine::Term("Error_TeamFull"));
  game.Server.Emit("do-show-message", R"({"id":"1","type":2,"msg":{"id":72,"nick":"Ana","teamId":106}})");
  game.Advance(0.5);
  ASSERT_EQ(Rows().size(), 1u) << "Ana is a member now, so her request is gone";
  EXPECT_EQ(Rows()[0]->Message->Type, ChatMessageType::JoinRoom);
  game.Server.Emit("do-inform-new-request", R"({"id":73,"nick":"Kim"})");
  game.Advance(0.5);
  ASSERT_EQ(Rows().size(), 2u);
  Rows()[1]->Node->Get<RequestToJoinEntry>()->Rejected();
  EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-deny-req",73])");

  Tap("Joined/Tabs/Members/Other");
  game.Advance(0.2);
  const auto members = Page("Joined/Members").GetAllInChildren<FriendEntry>();
  ASSERT_EQ(members.size(), 4u);
  EXPECT_EQ(members[0]->MaxLevelText->Text(), "300") << "the best member comes first";
  const auto remove = [&](FriendEntry& member, const std::string& name) {
    member.Kick();
    game.Advance(0.5);
    EXPECT_EQ(game.Map.Text("Content/Question"), "Remove " + name + " from the team?");
    game.Map.Press("Content/Yes");
    return game.TakeReceivedEvents();
  };
  for (const char* response : {R"({"errNo":1})", R"(null,{"id":8,"nick":"Bo","teamId":106})"}) {
    EXPECT_EQ(remove(*members[0], "Bo"), R"(["request-kick-user",8])");
    game.Server.Emit("response-kick-user", response);
  }
  const auto change = TeamChangeCommand::TeamChangedActionList().back();
  EXPECT_EQ(std::tuple(change.action, change.userId, change.teamId),
            std::tuple(TeamChangeCommand::Kick, 8, 106));
  game.Advance(0.5);
  EXPECT_EQ(remove(*members[1], "Ida"), R"(["request-kick-user",9])");
  game.Advance(5);
  EXPECT_FALSE(game.Map.At("Toast/Message").Active());
  game.Server.End(engine::SocketError::ConnectionLost);
  EXPECT_TRUE(game.Map.At("Toast/Message").Active()) << "it is unknown whether Ida was removed";
}

// The game matches the responses to the leader's decisions by their order. The response about Gus was lost
// with the connection, so the next one is about Ana.
TEST_F(TeamPageTest, AfterAReconnectAFailedAcceptanceBringsBackTheRightPlayer) {
  Join();
  game.Session().TeamModule.RequestAcceptJoin({71, "Gus"});
  game.Server.End(engine::SocketError::ConnectionLost);
  game.LogIn(R"({"id":7,"nick":"Zoë","teamId":106})");
  RespondToJoin(106);
  game.Session().TeamModule.RequestAcceptJoin({72, "Ana"});
  game.Server.Emit("response-accept-req", R"({"errNo":3003})");
  ASSERT_EQ(Rows().size(), 1u);
  EXPECT_EQ(Rows()[0]->Message->FromName, "Ana");
}

TEST_F(TeamPageTest, TheListOfMembersIsKeptUpToDate) {
  TessaryDateTime::UpdateServerTimeAndResetEarnedLifeCount(game.Clock.UtcMilliseconds(), "");
  Join();
  SendLifeRequest(8, "1");
  for (int i = 0; i < 2; ++i) SendLifeRequest(8, "1", 1, "1");  // the server repeats itself
  Tap("Joined/Tabs/Members/Other");
  game.Advance(0.2);
  auto members = Page("Joined/Members").GetAllInChildren<FriendEntry>();
  ASSERT_EQ(members.size(), 3u);
  EXPECT_EQ(members[1]->HelpsCountText->Text(), "1") << "the first life of this week";
  game.Map.Pages().ShowPage(MapPage::Map);
  game.Advance(0.6);
  SendLifeRequest(8, "1", 2, "1");
  game.Map.Pages().ShowPage(MapPage::Social);
  game.Advance(0.6);
  members = Page("Joined/Members").GetAllInChildren<FriendEntry>();
  EXPECT_EQ(members[1]->HelpsCountText->Text(), "2") << "given while another page was open";
  game.Server.Emit("do-show-message", R"({"id":"2","type":8,"msg":8})");
  game.Advance(0.2);
  members = Page("Joined/Members").GetAllInChildren<FriendEntry>();
  ASSERT_EQ(members.size(), 3u);
  EXPECT_TRUE(members[0]->Row->LeaderOtherText->Host().Active()) << "Bo leads the team now";
  game.Server.Emit("do-show-message", R"({"id":"3","type":7,"msg":{"id":10,"nick":"Gus"}})");
  EXPECT_EQ(game.Map.TextAt("Pages/Social/Content/Joined/Tabs/Chat/Other/Count"), "Online: 0/4")
      << "Gus was accepted while offline";
}

TEST_F(TeamPageTest, ASwipeBackToTheSamePageDoesntScrollTheListOfMembers) {
  Join();
  for (int id = 10; id < 30; ++id)
    game.Server.Emit("do-show-message", R"({"type":2,"msg":{"id":)" + std::to_string(id) + "}}");
  Tap("Joined/Tabs/Members/Other");
  game.Advance(0.2);
  auto& list = *Page("Joined/Members").GetInChildren<VerticalScrollController>();
  list.SetLocalPos(list.Content->Position().y + 10);
  game.Map.Pages().SlideToNearest();
  game.Advance(0.6);
  EXPECT_FLOAT_EQ(list.GetScrollPosition(0), 10);
}

TEST_F(TeamPageTest, AMessageIsReportedByTappingIt) {
  Join();
  Say(8, "rude");
  game.Advance(0.5);
  engine::Node& message = *Rows().back()->Node;
  game.Map.Tap(engine::Vec2(message.Find("Message")->WorldPosition()));
  game.Advance(0.5);
  const engine::Node& above = *message.Find("Report/Up");
  game.Map.Tap(engine::Vec2((above.Active() ? above : *message.Find("Report/Down")).WorldPosition()));
  game.Advance(0.5);
  ASSERT_EQ(game.Map.Front(), "ChatReportConfirmationDialog");
  game.Map.Press("Content/Yes");
  game.Advance(0.5);
  EXPECT_EQ(game.Map.Front(), "SupportTicketDialog");
  EXPECT_EQ(game.Map.Text("Ribbon/Title"), engine::Term("Report"));
}

TEST_F(TeamPageTest, EachMessageCanBeReportedOnceAndOnlyTenInAMinute) {
  ChatReports& reports = game.Hub().Reports;
  for (int i = 0; i < 10; ++i) EXPECT_TRUE(reports.CanSendReportMessage(std::to_string(i)));
  EXPECT_FALSE(reports.CanSendReportMessage("10"));
  reports.AddReportedMessage("3");
  game.Clock.Advance(60);
  EXPECT_FALSE(reports.CanSendReportMessage("3"));
  for (int i = 0; i < 11; ++i) EXPECT_TRUE(reports.CanSendReportMessage(std::to_string(10 + i)));
}

// --- Teams ---

TEST_F(TeamPageTest, TheFormForANewTeamIsCheckedBeforeItIsSent) {
  Tap("NotJoined/Tabs/Create/Other");
  game.Advance(0.1);
  Write("NotJoined/Create/Name", "Zo");
  EXPECT_TRUE(Page("NotJoined/Create/CannotFound").Active());
  engine::Keyboard::Instance().Type("o #1 and much more letters");
  game.Advance(0.05);
  Write("NotJoined/Create/Description", "  We   <b>play</b>");
  for (int i = 0; i < 3; ++i) Tap("NotJoined/Create/Level/More");  // the player's level is 61
  Tap("NotJoined/Create/Type/Switch");
  game.TakeReceivedEvents();
  game.Player.Inventory.SetItemAmount(InventoryItemType::Coins, 99, false, false);
  game.Advance(1);
  Tap("NotJoined/Create/Found");
  EXPECT_EQ(game.TakeReceivedEvents(), "") << "a new team costs 100 coins";
  EXPECT_EQ(game.Map.TextAt("Toast/Message/Text"), engine::Term("NotEnoughCoins"));
  BillingFacade::Simulated = true;
  Tap("NotJoined/Create/Found");
  EXPECT_EQ(game.Map.Front(), "BuyCoinsBundleDialog");
  DialogManager::Instance()->CloseCurrentDialog();
  game.Advance(0.5);
  game.Player.Inventory.SetItemAmount(InventoryItemType::Coins, 900, false, false);
  SalesData::TeamCreate->CostInCoins = 400;
  Tap("NotJoined/Create/Found");
  EXPECT_EQ(game.TakeReceivedEvents(), "") << "the player hasn't agreed to the new price";
  EXPECT_EQ(Page("NotJoined/Create/Found").GetAllInChildren<engine::Label>().back()->Text(), "400");
  Tap("NotJoined/Create/Found");
  EXPECT_EQ(game.TakeReceivedEvents(), "") << "the second of two quick taps meant the old price";
  game.Advance(1);
  auto& description = *Page("NotJoined/Create/Description").Get<InputField>();
  const std::string good = description.Text();
  BadWordFilter::GetFilter().LoadData(R"({ "en": { "justWord": ["shit"] } })");
  description.SetText("We play like shit");
  Tap("NotJoined/Create/Found");
  EXPECT_EQ(game.TakeReceivedEvents(), "") << "the description contains a bad word";
  EXPECT_EQ(Toast(), engine::Term("Error_InvalidDescription"));
  description.SetText(good);
  game.Advance(1);
  Tap("NotJoined/Create/Found");
  const std::string events = game.TakeReceivedEvents();
  EXPECT_NE(events.find(R"("name":"Zoo 1 and much","desc":"We play","level":50)"), events.npos) << events;
  EXPECT_NE(events.find(R"("closed":1)"), events.npos) << events;
}

TEST_F(TeamPageTest, ANewTeamCanHaveAnyBadge) {
  Tap("NotJoined/Tabs/Create/Other");
  game.Advance(0.1);
  Tap("NotJoined/Create/PickBadge");
  game.Advance(0.5);
  const auto* badge = game.Map.Part("List").GetAllInChildren<BadgeButton>().at(3);
  const engine::Picture picture = badge->BadgeSpriteRenderer->Picture;
  game.Map.Tap(engine::Vec2(badge->Host().WorldPosition()));
  game.Advance(0.5);
  EXPECT_EQ(game.Map.Front(), "");
  EXPECT_EQ(Page("NotJoined/Create/Badge").Get<engine::Sprite>()->Picture, picture);
}

// The touch on the button ends the composition, which removes the star.
TEST_F(TeamPageTest, TheFormForANewTeamShowsACorrectedNameBeforeItIsSent) {
  game.Player.Inventory.SetItemAmount(InventoryItemType::Coins, 100, false, false);
  Tap("NotJoined/Tabs/Create/Other");
  game.Advance(0.1);
  Tap("NotJoined/Create/Name");
  engine::Keyboard::Instance().Compose("Ducks☆", 0);
  game.Advance(1);
  game.TakeReceivedEvents();
  Tap("NotJoined/Create/Found");
  EXPECT_EQ(game.TakeReceivedEvents(), "");
  Tap("NotJoined/Create/Found");
  EXPECT_NE(game.TakeReceivedEvents().find(R"("name":"Ducks")"), std::string::npos);
}

TEST_F(TeamPageTest, TheSearchPageIsNeverBlank) {
  Tap("NotJoined/Tabs/Search/Other");
  game.Advance(0.1);
  const auto seen = [&] {
    return std::pair(Page("NotJoined/Search/Owl").Active(), Page("NotJoined/Search/Nothing").Active());
  };
  EXPECT_EQ(seen(), std::pair(true, false)) << "before the first search";
  const auto search = [&](const std::string& results) {
    Write("NotJoined/Search/Name", "Owls");
    Tap("NotJoined/Search/Find");
    game.Server.Emit("response-search-team", "null," + results);
    game.Advance(1);
  };
  search(R"([{"id":101,"name":"Owls","count":3}])");
  EXPECT_EQ(seen(), std::pair(false, false));
  search("[]");
  EXPECT_EQ(seen(), std::pair(true, true));
}

TEST_F(TeamPageTest, AFailedSearchCanBeRepeated) {
  Tap("NotJoined/Tabs/Search/Other");
  game.Advance(0.1);
  Write("NotJoined/Search/Name", "Owls");
  for (const bool responds : {true, false}) {
    SCOPED_TRACE(responds ? "an error" : "no response");
    Tap("NotJoined/Search/Find");
    EXPECT_FALSE(Page("NotJoined/Search/Find").Active());
    if (responds) game.Server.Emit("response-search-team", R"({"errNo":1})");
    game.Advance(responds ? 0.1 : 21);
    EXPECT_TRUE(Page("NotJoined/Search/Find").ActiveSelf());
  }
}

// The server counts code points, and each of these emoji has five.
TEST_F(TeamPageTest, ADescriptionIsNoLongerThanTheServerAllows) {
  const std::string family = "👨‍👩‍👧";
  Tap("NotJoined/Tabs/Create/Other");
  game.Advance(0.1);
  std::string families;
  for (int i = 0; i < 20; ++i) families += family;
  Write("NotJoined/Create/Description", families);
  EXPECT_EQ(Page("NotJoined/Create/Description").Get<InputField>()->Text().size(), 15 * family.size());
}

// The game has to repeat the interrupted step. Otherwise, the player would stay in the old team, or end up
// without one.
TEST_F(TeamPageTest, AChangeOfTeamsContinuesAfterAReconnect) {
  for (const bool hasLeft : {false, true}) {
    SCOPED_TRACE(hasLeft ? "the response is lost" : "the team is on another host");
    BeginTeamChange();
    if (hasLeft)
      game.Server.End(engine::SocketError::ConnectionLost);
    else
      game.Server.Emit("response-leave-team", R"({"errNo":1000,"host":"b.example"})");
    game.LogIn(R"({"id":7,"nick":"Zoë","maxLevelReached":61,"teamId":)" +
               std::string(hasLeft ? "0}" : "106}"));
    game.Advance(1);
    if (!hasLeft) {
      EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-leave-team"])");
      game.Server.Emit("response-leave-team", R"(null,{"id":7,"nick":"Zoë","teamId":0})");
    }
    game.Server.End(engine::SocketError::ConnectionLost);
    game.LogIn(R"({"id":7,"nick":"Zoë","maxLevelReached":61})");
    game.Advance(0.1);
    EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-join-team",101,61])");
    RespondToJoin(101);
    game.Advance(0.5);
    EXPECT_EQ(game.Map.Front(), "");
    EXPECT_EQ(game.Player.User.TeamId(), 101);
  }
}

TEST_F(TeamPageTest, AChangeOfTeamsContinuesIfThePlayerIsKickedOutMeanwhile) {
  for (const bool isLost : {false, true}) {
    SCOPED_TRACE(isLost ? "then the connection is lost" : "the request to leave is rejected");
    BeginTeamChange();
    game.Server.Emit("do-be-kicked", R"({"id":7,"nick":"Zoë","teamId":0})");
    if (isLost) {
      game.Advance(0.1);
      game.Server.End(engine::SocketError::ConnectionLost);
      game.LogIn(R"({"id":7,"nick":"Zoë","maxLevelReached":61,"teamId":101})");
    } else {
      game.Server.Emit("response-leave-team", R"({"errNo":4003})");
    }
    game.Advance(0.1);
    EXPECT_EQ(game.TakeReceivedEvents().find("leave"), std::string::npos) << "it is the new team by now";
    RespondToJoin(101);
    game.Advance(0.5);
    EXPECT_EQ(game.Map.Front(), "");
    EXPECT_EQ(game.Player.User.TeamId(), 101);
  }
}

// When the change of teams ends, the game closes all open dialogs. So the event is announced only after that.
TEST_F(TeamPageTest, AnEventIsAnnouncedAfterAChangeOfTeams) {
  BeginTeamChange();
  EventDataHelper::Instance()->UpdateEventsFromBackend(
      {support::EventFixture::Event(12, GeneralEventManager::CROWN_RUSH)});
  game.Map.Manager().StartAnimationFlowOnFocusIn();
  game.Advance(0.5);
  EXPECT_EQ(game.Map.Front(), "SocialChangeTeamDialog");
  game.Server.Emit("response-leave-team", R"(null,{"id":7,"nick":"Zoë","teamId":0})");
  game.Advance(0.1);
  RespondToJoin(101);
  game.Advance(1);
  EXPECT_EQ(game.Player.User.TeamId(), 101);
  EXPECT_EQ(game.Map.Front(), "CrownRushInfoDialog");
}

// While the player is leaving the team, an event's dialog can open in front of the leave dialog.
TEST_F(TeamPageTest, TheDialogForLeavingATeamClosesEvenBehindAnotherDialog) {
  Join();
  game.Map.Run.Dialogs.ShowDialog("SocialLeaveTeamDialog");
  game.Advance(0.5);
  game.Map.Press("Content/Yes");
  EventDataHelper::Instance()->UpdateEventsFromBackend(
      {support::EventFixture::Event(12, GeneralEventManager::CROWN_RUSH)});
  game.Map.Manager().StartAnimationFlowOnFocusIn();
  game.Advance(0.5);
  game.Server.Emit("response-leave-team", R"(null,{"id":7,"nick":"Zoë","teamId":0})");
  game.Advance(0.1);
  ASSERT_EQ(game.Map.Front(), "CrownRushInfoDialog");
  game.Map.Press("Button");
  game.Advance(1);
  EXPECT_EQ(game.Map.Front(), "");
}

TEST_F(TeamPageTest, TheLeaderCanEditTheTeamDuringAReconnect) {
  Join();
  game.Map.Run.Dialogs.ShowDialog("SocialTeamInfoDialog");
  game.Advance(0.5);
  game.Server.End(engine::SocketError::ConnectionLost);
  game.Map.Press("Buttons/Edit");
  game.Advance(0.5);
  game.LogIn(R"({"id":7,"nick":"Zoë","teamId":106})");
  RespondToJoin(106);
  game.Advance(0.1);
  EXPECT_EQ(game.Map.Text("Name"), "Ducks");
  EXPECT_EQ(game.Map.Text("Level/Level"), "50");
  game.Map.Part("Description").Get<InputField>()->SetText("We play");
  game.Server.End(engine::SocketError::ConnectionLost);
  game.Map.Press("Save");
  game.LogIn(R"({"id":7,"nick":"Zoë","teamId":106})");
  game.Advance(0.1);
  const std::string events = game.TakeReceivedEvents();
  EXPECT_NE(events.find(R"("desc":"We play","level":50)"), events.npos) << events;
  game.Server.End(engine::SocketError::ConnectionLost);
  game.Advance(0.1);
  EXPECT_EQ(game.Map.Front(), "");
  EXPECT_EQ(Toast(), engine::Term("Error_TryAgain")) << "it is unknown whether the changes were saved";
  game.Map.Run.Dialogs.ShowDialog("TeamEditDialog");
  game.Advance(0.5);
  game.Map.Press("Save");
  EXPECT_EQ(Toast(), engine::Term("Error_Connection")) << "the form is still empty, so nothing is saved";
}

TEST_F(TeamPageTest, TheTeamChangesOnceTheServerHasSavedTheEdits) {
  Join();
  for (const auto& [response, description] : {std::pair{R"({"errNo":1})", ""}, {"null,106", "We play"}}) {
    game.Map.Run.Dialogs.ShowDialog("SocialTeamInfoDialog");
    game.Advance(0.5);
    game.Map.Press("Buttons/Edit");
    EXPECT_EQ(game.Map.Text("Name"), "Ducks") << "the form must be complete when it is first drawn";
    game.Advance(0.5);
    game.Map.Part("Description").Get<InputField>()->SetText("We play");
    game.Map.Press("Save");
    game.Server.Emit("response-edit-team-info", response);
    game.Advance(0.5);
    EXPECT_EQ(game.Map.Front(), "");
    EXPECT_EQ(game.Session().JoinedTeam->Desc, description);
  }
  EventSender::Dispose();
  EXPECT_EQ(std::ranges::count(EventSender::CachedEvents(), "TeamEdit", &EventSender::CachedEvent::n), 1);
}

TEST_F(TeamPageTest, APlayerCanCreateATeamAfterAnUnansweredRequestToJoinOne) {
  game.Hub().JoinToTeam(106, {JoinReason::JOIN});
  game.Advance(21);
  game.LogIn();
  Tap("NotJoined/Tabs/Create/Other");
  game.Advance(0.1);
  Write("NotJoined/Create/Name", "Zoo");
  const auto name = [&] { return Page("NotJoined/Create/Name").Get<InputField>()->Text(); };
  EXPECT_EQ(name(), "Zoo");
  game.Server.End(engine::SocketError::ConnectionLost);
  game.Advance(1);
  game.LogIn();
  EXPECT_TRUE(Page("NotJoined/Create").Active());
  EXPECT_EQ(name(), "Zoo") << "the form must survive a connection loss";
  Join();
  game.Server.Emit("do-be-kicked", R"({"id":7,"nick":"Zoë","teamId":0})");
  EXPECT_TRUE(Page("NotJoined/Teams").Active()) << "the form must not reopen after leaving a team";
}

// The game first retries behind the open dialog, without showing an error.
TEST_F(TeamPageTest, AFailedChangeOfTeamsIsReportedOnce) {
  BeginTeamChange();
  const auto isFailureShown = [&] {
    return game.Map.At("Toast").Active() && Toast() == engine::Term("Error_TryAgain");
  };
  for (int second = 0; second < 90 && !game.Map.Front().empty(); ++second) {
    EXPECT_FALSE(isFailureShown()) << second;
    game.Advance(1);
  }
  EXPECT_TRUE(isFailureShown());
}

TEST_F(TeamPageTest, ARejectedPlayerCanAskTheTeamAgain) {
  game.Player.Once.CompleteKey(JoinTeamAction::GenerateIsPendingKey(102));
  game.Hub().FetchSuggestedTeams();
  game.Server.Emit("response-suggest-team", R"(null,[{"id":102,"name":"Owls"}])");
  game.Advance(0.1);
  const auto row = Page("NotJoined/Teams").GetAllInChildren<TeamEntry>().at(0);
  EXPECT_TRUE(row->Pending->Active());
  game.Server.Emit("response-read-inbox", R"(null,{"id":"1","mtype":2,"rejectedToTeam":102})");
  EXPECT_FALSE(row->Pending->Active());
}

TEST_F(TeamPageTest, ThePageFollowsTheServerEvenIfTheDiskIsFull) {
  ::support::ExpectFailures();
  game.Player.Database.ExecuteQuery("pragma query_only = 1");
  Join();
  EXPECT_EQ(game.Hub().State(), SocialState::JoinedToTeam);
  game.Hub().RequestLeaveTeam();
  game.Server.Emit("response-leave-team", R"(null,{"id":7,"nick":"Zoë","teamId":0})");
  game.Advance(1);
  EXPECT_EQ(game.Hub().State(), SocialState::NotJoinedToAnyTeam);
  game.Player.Database.ExecuteQuery("pragma query_only = 0");
}

struct JoinCase {
  const char* Obstacle;  // empty: the team can be joined
  int Count, Level;
  bool InTeam, Closed;
};

TEST_F(TeamPageTest, ThePlayerIsToldWhyATeamCantBeJoined) {
  for (const JoinCase& testCase : {JoinCase{"This team is full.", 50, 0, false, false},
                                   {"This team asks for a higher level.", 49, 62, false, false},
                                   {"", 49, 61, false, true},
                                   {"Leave your team before you ask to join this one.", 3, 0, true, true}}) {
    SCOPED_TRACE(testCase.Obstacle);
    if (testCase.InTeam) Join();
    wire::GetTeamInfoResponseMessage info;
    info.teamInfo = wire::TeamInfo{.id = 101,
                                   .name = "Owls",
                                   .count = testCase.Count,
                                   .isClosed = testCase.Closed,
                                   .level = testCase.Level};
    TeamInfoJoinDialog::ShowTeamInfoFromParent(101, JoinReason::REF_SEARCH, info);
    game.Advance(0.8);
    game.Map.Press("Join");
    game.Advance(0.1);
    if (*testCase.Obstacle) EXPECT_EQ(Toast(), testCase.Obstacle);
    EXPECT_EQ(game.TakeReceivedEvents(), *testCase.Obstacle ? "" : R"(["request-join-team",101,61])");
    DialogManager::Instance()->ClearAll(true);
    if (!*testCase.Obstacle) game.Server.Emit("response-join-team", R"({"errNo":3004})");
  }
}

// The new team rejects the player, because it is full or because it once kicked them out. The player must not
// end up without a team.
TEST_F(TeamPageTest, ThePlayerReturnsToTheOldTeamIfTheNewOneRefuses) {
  for (const char* refusal : {R"({"errNo":3003})", R"({"errNo":3006})"}) {
    SCOPED_TRACE(refusal);
    BeginTeamChange();
    game.Server.Emit("response-leave-team", R"(null,{"id":7,"nick":"Zoë","teamId":0})");
    game.Advance(0.1);
    EXPECT_NE(game.TakeReceivedEvents().find(R"(["request-join-team",101,61])"), std::string::npos);
    game.Server.Emit("response-join-team", refusal);
    game.Advance(0.1);
    EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-join-team",106,61])");
    game.Server.End(engine::SocketError::ConnectionLost);
    game.LogIn(R"({"id":7,"nick":"Zoë","maxLevelReached":61})");
    game.Advance(0.1);
    EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-join-team",106,61])")
        << "the old team hasn't responded yet";
    RespondToJoin(106);
    game.Advance(0.5);
    EXPECT_EQ(game.Map.Front(), "");
    EXPECT_EQ(game.Hub().State(), SocialState::JoinedToTeam);
  }
}

}  // namespace
}  // namespace game
