// Tests that use the team page the way a player would.
#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

#include "analytics/event_sender.h"
#include "data/inventory_item_type.h"
#include "data/team_leaderboard_dao.h"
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
#include "shell/focus.h"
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
#include "ui/time_to_read.h"
#include "ui/vertical_scroll_controller.h"
#include "wire/leaderboard_messages.h"

namespace game {
namespace {

using support::CountEvents;
using support::TeamError;
using support::TeamEvent;

struct TeamPageTest : testing::Test {
  TeamPageTest() {
    OpenPage(MapPage::Social);
    game.LogIn();
  }
  void OpenPage(MapPage page) {
    game.Map.Pages().ShowPage(page);
    game.Advance(0.6);  // the page slides in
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
  // Opens the dialog about a team, and presses its button for joining as soon as it appears.
  void PressJoin(const wire::TeamInfo& team) {
    wire::GetTeamInfoResponseMessage info;
    info.teamInfo = team;
    TeamInfoJoinDialog::ShowTeamInfoFromParent(team.id, JoinReason::REF_SEARCH, info);
    EXPECT_TRUE(game.Map.StepUntil([this] { return game.Map.Part("Join").Active(); }));
    game.Map.Press("Join");
  }
  // Joins a team, then starts switching to team 101.
  void BeginTeamChange() {
    Join();
    PressJoin({.id = 101, .name = "Owls", .count = 3});
    game.Map.WaitForDialog("SocialChangeTeamDialog");
    game.Map.Press("Buttons/Yes");
    EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-leave-team"])");
  }
  void Say(int64_t from, const std::string& text, std::string id = "") {
    if (id.empty()) id = "line" + std::to_string(++_lines);
    game.Server.Emit("do-show-message", R"({"id":")" + id + R"(","fid":)" + std::to_string(from) +
                                            R"(,"from":"Bo","type":0,"msg":")" + text + "\"}");
  }
  // Sends a member's request for lives. `line`: id of the request in the chat.
  void SendLifeRequest(int64_t from, const std::string& line) {
    game.Server.Emit("do-show-message",
                     R"({"id":")" + line + R"(","type":4,"msg":)" + LifeRequestJson(from, line, 0) + "}");
  }
  // Reports that Ida has given a life for such a request. `count`: number of lives given for it so far.
  void ReportGivenLife(int64_t to, const std::string& line, int count) {
    game.Server.Emit("do-show-message", R"({"id":"h","type":5,"dependant":")" + line +
                                            R"(","msg":{"lifeRequest":)" + LifeRequestJson(to, line, count) +
                                            R"(,"helperNick":"Ida","helper":9}})");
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
  void WriteMessage(std::string_view text) { Write("Joined/Chat/Bottom/Type", text); }
  void SendMessage() {
    Tap("Joined/Chat/Bottom/Write/Send");
    game.Advance(0.1);
  }
  std::vector<FriendEntry*> Members() { return Page("Joined/Members").GetAllInChildren<FriendEntry>(); }
  void OpenMembers() {
    Tap("Joined/Tabs/Members/Other");
    game.Advance(0.2);
  }
  // Opens the form for a new team, and enters a name.
  void OpenForm(std::string_view name = "Zoo") {
    Tap("NotJoined/Tabs/Create/Other");
    game.Advance(0.1);
    Write("NotJoined/Create/Name", name);
  }
  // Presses the button for a new team as soon as it accepts taps. Returns what the game then sends.
  std::string CreateTeam() {
    const auto& button = *Page("NotJoined/Create/Found").GetInChildren<BaseButton>();
    EXPECT_TRUE(game.WaitUntil([&] { return TimeToRead::IsOver(button); }));
    game.TakeReceivedEvents();
    Tap("NotJoined/Create/Found");
    return game.TakeReceivedEvents();
  }
  void SetCoins(int coins) {
    game.Player.Inventory.SetItemAmount(InventoryItemType::Coins, coins, false, false);
  }
  void Touch(engine::TouchPhase phase, engine::Vec2 world) {
    const engine::Vec2 place = engine::Camera::FromBackToFront().front()->ToScreen(world);
    engine::Input::Instance().ReportTouch(0, phase, place);
    game.Map.Step();
  }
  std::string Toast() const { return game.Map.TextAt("Toast/Message/Text"); }

  support::SocialFixture game;

 private:
  static std::string LifeRequestJson(int64_t from, const std::string& line, int givenLives) {
    std::string request = R"({"id":)" + std::to_string(from) + R"(,"from":"Bo","msgId":")" + line + "00_1\"";
    for (int i = 1; i <= givenLives; ++i)
      request += ",\"rep" + std::to_string(i) + "\":" + std::to_string(100 + i);
    return request + "}";
  }

  int _lines = 0;
};

// --- Chat ---

TEST_F(TeamPageTest, MessagesAreLimitedInLengthAndHeight) {
  Join();
  Say(8, std::string(600, 'a'));
  for (const int lineCount : {17, 100}) {
    std::string lines;
    for (int i = 0; i < lineCount; ++i) lines += "line\\n";
    Say(8, lines);
  }
  ASSERT_EQ(Rows().size(), 3u);
  EXPECT_EQ(Rows().at(0)->Message->Message.size(), 512u);
  EXPECT_EQ(Rows().at(1)->Height, Rows().at(2)->Height) << "further lines must be cut off";
  EXPECT_GT(Rows().at(2)->Offset, Rows().at(1)->Offset + Rows().at(1)->Height) << "the rows must not overlap";
}

TEST_F(TeamPageTest, AMessageThatTheServerRepeatsIsShownOnce) {
  Join();
  for (int i = 0; i < 3; ++i) Say(8, "you <b>shit</b>, 🫩", "told three times");
  ASSERT_EQ(Rows().size(), 1u);
  EXPECT_EQ(Rows().at(0)->Text, "you <b>shit</b>, 🫩");
}

TEST_F(TeamPageTest, MessagesAreHiddenWhileTheChatIsOff) {
  Join();
  Say(8, "hi");
  game.Report(TeamEvent::CameOnline, R"({"id":8,"nick":"Bo"})");
  EXPECT_EQ(Rows().size(), 1u) << "the chat doesn't show who comes online";
  const auto enableChat = [&](bool enabled) {
    game.Player.Settings.SetChatEnabled(enabled);
    ChatTab::Instance()->RefreshChatMessages();
    game.Map.Step();
  };
  enableChat(false);
  game.Report(TeamEvent::Left, R"({"id":9,"nick":"Ida"})");
  ASSERT_EQ(Rows().size(), 1u);
  EXPECT_EQ(Rows().at(0)->Text, "Ida left the team.");
  enableChat(true);
  EXPECT_EQ(Rows().size(), 2u);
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
  EXPECT_EQ(Rows().at(0)->Node->Get<DynamicChatEntry>()->TimeLeftText->Text(), "1 h ago");
}

TEST_F(TeamPageTest, ALongChatHasFewNodesAndALimitedLength) {
  Join();
  constexpr int sent = 3000;
  for (int i = 1; i <= sent; ++i) {
    Say(i % 3 ? 8 : 9, "line " + std::to_string(i));
    if (i % 50 == 0) game.Map.Step();
  }
  game.Advance(1);
  EXPECT_LT(int(Rows().size()), sent / 2) << "old messages must be removed";
  EXPECT_EQ(Rows().back()->Text, "line 3000");
  EXPECT_TRUE(Rows().back()->Node) << "the list must scroll to new messages";
  EXPECT_LT(ObjectPool::Current().CountSpawned(*ChatTab::Instance()->OtherFriendBubblePrefab), 12)
      << "only visible messages need nodes";

  // New messages don't scroll the list while the player is reading older ones, even if the oldest ones are
  // removed.
  ChatTab::Instance()->CurrentScrollController->SetLocalPos(500);
  const auto row = *std::ranges::find_if(Rows(), [](const auto& any) { return bool(any->Node); });
  const float before = row->Node->WorldPosition().y;
  for (int i = 0; i < 100; ++i) Say(8, "more");
  game.Advance(0.5);
  ASSERT_TRUE(row->Node);
  EXPECT_NEAR(row->Node->WorldPosition().y, before, 0.05f);
  Say(7, "mine");
  EXPECT_TRUE(Rows().back()->Node) << "players must see their own messages at once";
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
  EXPECT_LT(Rows().size(), 30u) << "the others follow in the next frames";
  ASSERT_EQ(Rows().back()->Text, "line 3000");
  EXPECT_TRUE(Rows().back()->Node);
  auto& list = *ChatTab::Instance()->CurrentScrollController;
  list.SetLocalPos(list.Content->Position().y - 3);
  const float before = Rows().back()->Node->WorldPosition().y;
  game.Advance(3);
  EXPECT_EQ(Rows().size(), 1000u) << "the chat keeps a thousand messages";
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
  drag({0, -0.4f});  // scrolls the chat
  EXPECT_EQ(game.Map.Pages().GetActivePage(), MapPage::Social);
  drag({0.7f, 0});
  EXPECT_EQ(game.Map.Pages().GetActivePage(), MapPage::Map);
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
  EXPECT_EQ(game.Map.Pages().GetActivePage(), MapPage::Social);
}

TEST_F(TeamPageTest, RequestsForLivesAreUpdatedUntilTheyEnd) {
  Join();
  SendLifeRequest(8, "1");
  SendLifeRequest(8, "2");
  ASSERT_EQ(Rows().size(), 1u) << "only the newest request of a player is shown";
  game.Advance(0.5);
  auto& entry = *Rows().at(0)->Node->Get<HelpEntry>();
  EXPECT_TRUE(entry.HelpButtonActive->Active());
  entry.HelpClicked();
  EXPECT_FALSE(HelpEntry::CanBeHelped(*Rows().at(0)));
  EXPECT_EQ(game.TakeReceivedEvents(),
            R"(["request-help-user",8,")" + std::string(Constants::ClientVersion) + R"("])");
  ReportGivenLife(8, "2", 2);
  EXPECT_EQ(entry.HelpCountsText->Text(), "2/5");
  EXPECT_FALSE(entry.HelpButtonActive->Active()) << "the life given by the player is still in flight";
  ReportGivenLife(8, "2", 5);
  EXPECT_TRUE(game.WaitUntil([this] { return Rows().empty(); })) << "a complete request must disappear";
  ReportGivenLife(8, "older than the history", 5);
  EXPECT_TRUE(game.WaitUntil([this] { return Rows().empty(); })) << "even if the chat didn't show it before";

  SendLifeRequest(9, "3");
  game.Report(TeamEvent::Left, R"({"id":9,"nick":"Ida"})");
  ASSERT_EQ(Rows().size(), 1u) << "the request of a former member must disappear";
  EXPECT_EQ(Rows().at(0)->Text, "Ida left the team.");
}

TEST_F(TeamPageTest, ARefusedLifeCanBeGivenLater) {
  Join();
  SendLifeRequest(8, "1");
  game.Advance(0.5);
  auto& entry = *Rows().at(0)->Node->Get<HelpEntry>();
  entry.HelpClicked();
  EXPECT_FALSE(entry.HelpButtonActive->Active());
  game.Reject("help-user", TeamError::LeftTooRecently, R"("userId":8,"time":90000)");
  EXPECT_TRUE(entry.HelpButtonActive->Active());
}

TEST_F(TeamPageTest, ThePlayerCanWriteMessages) {
  Join();
  for (const auto& [text, sent] : {std::pair{"Hi <b>all</b>", R"(["request-msg","Hi all"])"}, {"  ", ""}}) {
    WriteMessage(text);
    SendMessage();
    EXPECT_FALSE(Page("Joined/Chat/Bottom/Write").ActiveSelf());
    EXPECT_EQ(game.TakeReceivedEvents(), sent);
  }
}

TEST_F(TeamPageTest, ThePlayerCanAskForLives) {
  Join();
  Tap("Joined/Chat/Bottom/Ask");
  EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-ask-help"])");
  game.Advance(1.2);  // the time is updated every second
  EXPECT_EQ(Page("Joined/Chat/Bottom/Wait/Time").Get<engine::Label>()->Text(), "3h 59m");
  game.Reject("ask-help", TeamError::Other);
  EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-show-my-help"])");
  game.Reject("show-my-help", TeamError::NotFound, R"("serverTime":1000,"time":3000)");  // in two seconds
  EXPECT_TRUE(game.WaitUntil([this] { return Page("Joined/Chat/Bottom/Ask").Active(); }));
  EXPECT_EQ(game.Map.TextAt("BottomPanel/Social/AskLife/Count"), "1");
  for (int i = 0; i < 10; ++i) game.Player.Inbox.AddEntry("Bo", std::to_string(i), 8, 0);
  Tap("Joined/Chat/Bottom/Ask");
  EXPECT_EQ(game.TakeReceivedEvents(), "") << "the player has enough lives in the inbox";
  // The countdown ends before the connection is lost, or two seconds later.
  for (const std::string countdown : {"0", "2000"}) {
    game.Reject("show-my-help", TeamError::NotFound, R"("serverTime":0,"time":)" + countdown);
    game.Server.End(engine::SocketError::ConnectionLost);
    game.Advance(3);
    EXPECT_EQ(game.Map.TextAt("BottomPanel/Social/AskLife/Count"), "0")
        << "the team may have removed the player";
    game.LogIn(R"({"id":7,"nick":"Zoë","teamId":106})");
    RespondToJoin(106);
    EXPECT_EQ(game.Map.TextAt("BottomPanel/Social/AskLife/Count"), "1");
  }
  LastTimeFocused = game.Map.Loop.Now();  // the player returns to the game, which hides the reconnect
  game.Server.End(engine::SocketError::ConnectionLost);
  game.LogIn(R"({"id":7,"nick":"Zoë","teamId":106})");
  game.Advance(0.5);
  EXPECT_EQ(game.Map.TextAt("BottomPanel/Social/AskLife/Count"), "1") << "the badge mustn't flicker";
}

TEST_F(TeamPageTest, InCashModeThePlayerCantAskForLives) {
  game.Player.Lives.SetDefaultData(3, 600);
  Join();
  for (const char* time : {"2000", "0"}) {
    game.Reject("show-my-help", TeamError::NotFound, R"("serverTime":0,"time":)" + std::string(time));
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
  WriteMessage("Who");
  game.Map.Tap(engine::Vec2(0, 0));  // in the chat
  game.Advance(0.3);
  EXPECT_FALSE(Page("Joined/Chat/Bottom/Write").ActiveSelf());
  WriteMessage(" has");
  engine::Keyboard::Instance().PressBack();
  game.Advance(0.1);
  EXPECT_FALSE(Page("Joined/Chat/Bottom/Write").ActiveSelf());
  WriteMessage(" a life?");
  game.TakeReceivedEvents();
  SendMessage();
  EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-msg","Who has a life?"])");
  WriteMessage("Thanks");
  EXPECT_EQ(engine::Keyboard::Instance().Text, "Thanks") << "the previous message was sent";
}

TEST_F(TeamPageTest, AnUnsentMessageSurvivesAConnectionLoss) {
  Join();
  WriteMessage("Who has");
  game.Server.End(engine::SocketError::ConnectionLost);
  game.LogIn(R"({"id":7,"nick":"Zoë","teamId":106})");
  RespondToJoin(106);
  game.Advance(0.1);
  WriteMessage(" a life");
  engine::Keyboard::Instance().Compose("?", 0);
  game.TakeReceivedEvents();
  SendMessage();
  EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-msg","Who has a life?"])");
  WriteMessage("Thanks");
  Say(8, "Have mine");
  game.Server.Emit("do-be-kicked", R"({"id":7,"nick":"Zoë","teamId":0})");
  EXPECT_TRUE(Rows().empty()) << "the messages belong to the old team";
  Join();
  WriteMessage("Hello");
  EXPECT_EQ(engine::Keyboard::Instance().Text, "Hello") << "the unsent message was for another team";
  game.Server.End(engine::SocketError::ConnectionLost);
  game.LogIn();
  Join();
  WriteMessage("Hi");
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
    EXPECT_EQ(CountEvents(events, "request-msg"), 1) << events;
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
  WriteMessage("Back again");
  Tap("Joined/Chat/Bottom/Write/Send");
  RespondToJoin(106);
  EXPECT_EQ(CountEvents(game.TakeReceivedEvents(), "request-msg"), 1);
}

TEST_F(TeamPageTest, TheRankingShowsTheTeamAgainAfterAReconnect) {
  Join();
  game.Server.End(engine::SocketError::ConnectionLost);
  OpenPage(MapPage::Leaderboard);
  constexpr int friendsTab = 2;
  LeaderboardPageController::Instance()->SelectTab(friendsTab);
  game.LogIn(R"({"id":7,"nick":"Zoë","teamId":106})");
  RespondToJoin(106);
  EXPECT_TRUE(game.Map.At("Pages/Leaderboard/Content/Friends/Alone/Own/Team").Active());
  EXPECT_FALSE(game.Map.At("Pages/Leaderboard/Content/Friends/Alone/Own/League").Active());
}

TEST_F(TeamPageTest, TheLeaderAcceptsAndRejectsPlayers) {
  Join();
  game.Server.Emit("do-list-requests", R"([{"id":71,"nick":"Gus"},{"id":72,"nick":"Ana"}])");
  game.Advance(0.5);
  ASSERT_EQ(Rows().size(), 2u);
  for (int i = 0; i < 2; ++i) Rows().at(0)->Node->Get<RequestToJoinEntry>()->Accepted();
  EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-accept-req",71] ["request-accept-req",72])");
  EXPECT_TRUE(Rows().empty()) << "each request can be answered only once";
  game.Reject("accept-req", TeamError::NotFound);
  EXPECT_TRUE(Rows().empty()) << "Gus has joined another team";
  game.Reject("accept-req", TeamError::TeamIsFull);
  ASSERT_EQ(Rows().size(), 1u);
  EXPECT_EQ(Rows().at(0)->Message->FromName, "Ana");
  EXPECT_EQ(Toast(), engine::Term("Error_TeamFull"));
  game.Report(TeamEvent::Joined, R"({"id":72,"nick":"Ana","teamId":106})");
  game.Advance(0.5);
  ASSERT_EQ(Rows().size(), 1u) << "Ana is a member now, so her request is gone";
  EXPECT_EQ(Rows().at(0)->Message->Type, ChatMessageType::JoinRoom);
  game.Server.Emit("do-inform-new-request", R"({"id":73,"nick":"Kim"})");
  game.Advance(0.5);
  ASSERT_EQ(Rows().size(), 2u);
  Rows().at(1)->Node->Get<RequestToJoinEntry>()->Rejected();
  EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-deny-req",73])");
}

TEST_F(TeamPageTest, TheLeaderAnswersNoRequestWhileTheChatScrollsToANewMessage) {
  Join();
  for (int i = 0; i < 8; ++i) Say(8, "Hello");
  for (const char* id : {"71", "72", "73"})
    game.Server.Emit("do-inform-new-request", R"({"nick":"Gus","id":)" + std::string(id) + "}");
  game.Advance(2);
  const engine::Vec2 reject(Rows().at(8)->Node->Find("No")->WorldPosition());
  game.TakeReceivedEvents();
  Say(8, "Who is that?");
  game.Advance(0.25);
  game.Map.Tap(reject);
  EXPECT_EQ(game.TakeReceivedEvents(), "") << "the next request is moving to the place of the first one";
  game.Advance(0.3);
  game.Map.Tap(reject);
  EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-deny-req",72])");
}

TEST_F(TeamPageTest, TheLeaderRemovesMembers) {
  Join();
  OpenMembers();
  ASSERT_EQ(Members().size(), 3u);
  EXPECT_EQ(Members().at(0)->MaxLevelText->Text(), "300") << "the best member comes first";
  const auto removeFirst = [&](const std::string& name) {
    Members().at(0)->Kick();
    game.Advance(0.5);
    EXPECT_EQ(game.Map.Text("Content/Question"), "Remove " + name + " from the team?");
    game.Map.Press("Content/Yes");
    return game.TakeReceivedEvents();
  };
  EXPECT_EQ(removeFirst("Bo"), R"(["request-kick-user",8])");
  game.Reject("kick-user", TeamError::Other);
  EXPECT_EQ(removeFirst("Bo"), R"(["request-kick-user",8])") << "the first attempt has failed";
  game.Server.Emit("response-kick-user", R"(null,{"id":8,"nick":"Bo","teamId":106})");
  const auto change = TeamChangeCommand::TeamChangedActionList().back();
  EXPECT_EQ(std::tuple(change.action, change.userId, change.teamId),
            std::tuple(TeamChangeCommand::Kick, 8, 106));
  game.Advance(0.5);
  EXPECT_EQ(removeFirst("Ida"), R"(["request-kick-user",9])");
  ASSERT_TRUE(game.WaitUntil([this] { return !game.Map.At("Toast/Message").Active(); }));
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
  game.Reject("accept-req", TeamError::TeamIsFull);
  ASSERT_EQ(Rows().size(), 1u);
  EXPECT_EQ(Rows().at(0)->Message->FromName, "Ana");
}

TEST_F(TeamPageTest, TheListOfMembersCountsEachGivenLifeOnce) {
  TessaryDateTime::UpdateServerTimeAndResetEarnedLifeCount(game.Clock.UtcMilliseconds(), "");
  Join();
  SendLifeRequest(8, "1");
  for (int i = 0; i < 2; ++i) ReportGivenLife(8, "1", 1);  // the server repeats itself
  OpenMembers();
  ASSERT_EQ(Members().size(), 3u);  // Bo, Ida and the player
  EXPECT_EQ(Members().at(1)->HelpsCountText->Text(), "1") << "Ida's first life of this week";
  OpenPage(MapPage::Map);
  ReportGivenLife(8, "1", 2);
  OpenPage(MapPage::Social);
  EXPECT_EQ(Members().at(1)->HelpsCountText->Text(), "2") << "given while another page was open";
}

TEST_F(TeamPageTest, TheListOfMembersShowsANewLeader) {
  Join();
  OpenMembers();
  game.Report(TeamEvent::BecameLeader, "8");
  game.Advance(0.2);
  ASSERT_EQ(Members().size(), 3u);
  EXPECT_TRUE(Members().at(0)->Row->LeaderOtherText->Host().Active()) << "Bo leads the team now";
}

TEST_F(TeamPageTest, TheNumberOfMembersIncludesAPlayerWhoWasAcceptedWhileOffline) {
  Join();
  OpenMembers();
  game.Report(TeamEvent::WasAccepted, R"({"id":10,"nick":"Gus"})");
  EXPECT_EQ(game.Map.TextAt("Pages/Social/Content/Joined/Tabs/Chat/Other/Count"), "Online: 0/4");
}

TEST_F(TeamPageTest, ASwipeBackToTheSamePageDoesntScrollTheListOfMembers) {
  Join();
  for (int id = 10; id < 30; ++id) game.Report(TeamEvent::Joined, R"({"id":)" + std::to_string(id) + "}");
  OpenMembers();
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
  game.Map.WaitForDialog("ChatReportConfirmationDialog");
  game.Map.Press("Content/Yes");
  game.Map.WaitForDialog("SupportTicketDialog");
  EXPECT_EQ(game.Map.Text("Ribbon/Title"), engine::Term("Report"));
}

TEST_F(TeamPageTest, EachMessageCanBeReportedOnceAndOnlyTenInAMinute) {
  ChatReports& reports = game.Hub().Reports;
  for (int i = 0; i < 10; ++i) EXPECT_TRUE(reports.CanSendReportMessage(std::to_string(i)));
  EXPECT_FALSE(reports.CanSendReportMessage("10"));
  reports.AddReportedMessage("3");
  game.Clock.Advance(60);
  EXPECT_FALSE(reports.CanSendReportMessage("3"));
  // The report that begins a new minute isn't counted.
  for (int i = 0; i < 11; ++i) EXPECT_TRUE(reports.CanSendReportMessage(std::to_string(10 + i)));
}

// --- Teams ---

TEST_F(TeamPageTest, TheFormForANewTeamCorrectsWhatThePlayerEnters) {
  SetCoins(SalesData::TeamCreate->CostInCoins);  // just enough
  OpenForm("Zo");
  EXPECT_TRUE(Page("NotJoined/Create/CannotFound").Active()) << "the name is too short";
  engine::Keyboard::Instance().Type("o #1 and much more letters");
  game.Advance(0.05);
  Write("NotJoined/Create/Description", "  We   <b>play</b>");
  for (int i = 0; i < 3; ++i) Tap("NotJoined/Create/Level/More");  // the player's own level is 61
  Tap("NotJoined/Create/Type/Switch");
  const std::string events = CreateTeam();
  EXPECT_NE(events.find(R"("name":"Zoo 1 and much","desc":"We play","level":50)"), events.npos) << events;
  EXPECT_NE(events.find(R"("closed":1)"), events.npos) << events;
}

TEST_F(TeamPageTest, APlayerWithTooFewCoinsCantCreateATeam) {
  SetCoins(SalesData::TeamCreate->CostInCoins - 1);
  OpenForm();
  ASSERT_EQ(CreateTeam(), "");
  EXPECT_EQ(Toast(), engine::Term("NotEnoughCoins"));
  BillingFacade::Simulated = true;
  ASSERT_EQ(CreateTeam(), "");
  EXPECT_EQ(game.Map.Front(), "BuyCoinsBundleDialog");
}

TEST_F(TeamPageTest, ThePlayerSeesANewPriceBeforePayingIt) {
  SetCoins(900);
  OpenForm();
  SalesData::TeamCreate->CostInCoins = 400;
  ASSERT_EQ(CreateTeam(), "");
  EXPECT_EQ(Page("NotJoined/Create/Found").GetAllInChildren<engine::Label>().back()->Text(), "400");
  Tap("NotJoined/Create/Found");
  EXPECT_EQ(game.TakeReceivedEvents(), "") << "the second of two quick taps meant the old price";
  EXPECT_EQ(CountEvents(CreateTeam(), "request-create-team"), 1);
}

// The badges cover the button with the price. The dialog closes when a badge is tapped.
TEST_F(TeamPageTest, ASecondTapOnABadgePaysNothing) {
  SetCoins(900);
  OpenForm();
  Tap("NotJoined/Create/PickBadge");
  game.Map.WaitForDialog("SocialSelectBadgeDialog");
  game.TakeReceivedEvents();
  const engine::Vec2 price(Page("NotJoined/Create/Found").WorldPosition());
  for (int tap = 0; tap < 2; ++tap) {
    game.Map.Tap(price + engine::Vec2(1, 0));
    game.Advance(0.4);
  }
  EXPECT_EQ(game.Map.Front(), "") << "no badge was tapped";
  EXPECT_EQ(game.TakeReceivedEvents(), "");
}

TEST_F(TeamPageTest, ATeamCantHaveABadWordInItsDescription) {
  SetCoins(900);
  OpenForm();
  game.Player.Settings.SetLanguage("en");  // the filter only knows the words of the player's language
  BadWordFilter::GetFilter().LoadData(R"({ "en": { "justWord": ["shit"] } })");
  auto& description = *Page("NotJoined/Create/Description").Get<InputField>();
  description.SetText("We play like shit");
  ASSERT_EQ(CreateTeam(), "");
  EXPECT_EQ(Toast(), engine::Term("Error_InvalidDescription"));
  description.SetText("We play");
  EXPECT_EQ(CountEvents(CreateTeam(), "request-create-team"), 1);
}

TEST_F(TeamPageTest, ANewTeamCanHaveAnyBadge) {
  OpenForm();
  Tap("NotJoined/Create/PickBadge");
  game.Map.WaitForDialog("SocialSelectBadgeDialog");
  const auto* badge = game.Map.Part("List").GetAllInChildren<BadgeButton>().at(3);
  const engine::Picture picture = badge->BadgeSpriteRenderer->Picture;
  game.Map.Tap(engine::Vec2(badge->Host().WorldPosition()));
  game.Advance(0.5);
  EXPECT_EQ(game.Map.Front(), "");
  EXPECT_EQ(Page("NotJoined/Create/Badge").Get<engine::Sprite>()->Picture, picture);
}

// The touch on the button ends the composition, which removes the star.
TEST_F(TeamPageTest, TheFormForANewTeamShowsACorrectedNameBeforeItIsSent) {
  SetCoins(900);
  OpenForm("");
  engine::Keyboard::Instance().Compose("Ducks☆", 0);
  game.Advance(0.05);
  ASSERT_EQ(CreateTeam(), "");
  EXPECT_NE(CreateTeam().find(R"("name":"Ducks")"), std::string::npos);
}

// The swipe starts on the text field. Anywhere else, the touch itself closes the keyboard.
TEST_F(TeamPageTest, TheKeyboardClosesWhenThePlayerSwipesToAnotherPage) {
  OpenForm();
  const engine::Vec2 field(Page("NotJoined/Create/Name").WorldPosition());
  Touch(engine::TouchPhase::Began, field);
  for (int i = 1; i <= 10; ++i) Touch(engine::TouchPhase::Moved, field + engine::Vec2(0.4f * float(i), 0));
  Touch(engine::TouchPhase::Ended, field + engine::Vec2(4, 0));
  ASSERT_EQ(game.Map.Pages().GetActivePage(), MapPage::Map);
  EXPECT_FALSE(engine::Keyboard::Instance().IsOpen());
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

// The game requests them by itself, so players on the map, or those who are creating a team, wouldn't know
// what to try again. Where the list is visible, it would otherwise stay empty without a word.
TEST_F(TeamPageTest, MissingSuggestionsAreReportedOnlyWhereTheyAreMissed) {
  const auto isReported = [this] {
    game.Hub().FetchSuggestedTeams();
    for (int second = 0; second < 21; ++second) {  // the game waits for 20 seconds
      game.Server.Ping();
      game.Advance(1);
    }
    return game.Map.At("Toast/Message").Active();
  };
  OpenPage(MapPage::Map);
  EXPECT_FALSE(isReported()) << Toast();
  OpenPage(MapPage::Social);
  EXPECT_TRUE(isReported());
  OpenForm();
  game.Advance(3);  // the message fades
  EXPECT_FALSE(isReported()) << Toast();
}

// Unlike in new names, punctuation counts as well.
TEST_F(TeamPageTest, TeamsCanBeFoundByThreeCharactersOfTheirName) {
  Tap("NotJoined/Tabs/Search/Other");
  game.Advance(0.1);
  game.TakeReceivedEvents();
  const auto search = [this](std::string_view typed) {
    Write("NotJoined/Search/Name", typed);
    Tap("NotJoined/Search/Find");
    game.Advance(0.1);
    return game.TakeReceivedEvents();
  };
  EXPECT_EQ(search("R&"), "");
  EXPECT_EQ(search("B"), R"(["request-search-team",{"name":"R&B"}])");
}

TEST_F(TeamPageTest, AFailedSearchCanBeRepeated) {
  Tap("NotJoined/Tabs/Search/Other");
  game.Advance(0.1);
  Write("NotJoined/Search/Name", "Owls");
  for (const bool responds : {true, false}) {
    SCOPED_TRACE(responds ? "an error" : "no response");
    Tap("NotJoined/Search/Find");
    EXPECT_FALSE(Page("NotJoined/Search/Find").Active());
    if (responds) game.Reject("search-team", TeamError::Other);
    EXPECT_TRUE(game.WaitUntil([this] { return Page("NotJoined/Search/Find").ActiveSelf(); }));
  }
}

// A description has at most 79 code points, and each of these emoji has five.
TEST_F(TeamPageTest, ADescriptionIsNoLongerThanTheServerAllows) {
  const std::string family = "👨‍👩‍👧";
  OpenForm();
  std::string families;
  for (int i = 0; i < 20; ++i) families += family;
  Write("NotJoined/Create/Description", families);
  EXPECT_EQ(Page("NotJoined/Create/Description").Get<InputField>()->Text().size(), 79 / 5 * family.size());
}

// The game has to repeat the interrupted step. Otherwise, the player would stay in the old team, or end up
// without one.
TEST_F(TeamPageTest, AChangeOfTeamsContinuesAfterAReconnect) {
  for (const bool hasLeft : {false, true}) {
    SCOPED_TRACE(hasLeft ? "the response is lost" : "the team is on another host");
    TeamLeaderboardDAO& ranking = game.Player.Teams;
    ranking.UpdateFromBackend({.teamList = {{.id = 106, .score = 500}}}, LeaderboardType::Global);
    BeginTeamChange();
    if (hasLeft)
      game.Server.End(engine::SocketError::ConnectionLost);
    else
      game.Reject("leave-team", TeamError::WrongHost, R"("host":"b.example")");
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
    EXPECT_EQ(ranking.GetLeaderBoardEntries(LeaderboardType::Global).at(0).Score, 500)
        << "the old team must lose the player's level only once";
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
      game.Reject("leave-team", TeamError::NotInTeam);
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
  game.Map.WaitForDialog("CrownRushInfoDialog");
  EXPECT_EQ(game.Player.User.TeamId(), 101);
}

// While the player is leaving the team, an event's dialog can open in front of the leave dialog.
TEST_F(TeamPageTest, TheDialogForLeavingATeamClosesEvenBehindAnotherDialog) {
  Join();
  game.Map.Run.Dialogs.ShowDialog("SocialLeaveTeamDialog");
  game.Map.WaitForDialog("SocialLeaveTeamDialog");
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
  game.Map.WaitForDialog("SocialTeamInfoDialog");
  game.Server.End(engine::SocketError::ConnectionLost);
  game.Map.Press("Buttons/Edit");
  game.Map.WaitForDialog("TeamEditDialog");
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
  game.Map.WaitForDialog("TeamEditDialog");
  game.Map.Press("Save");
  EXPECT_EQ(Toast(), engine::Term("Error_Connection")) << "the form is still empty, so nothing is saved";
}

TEST_F(TeamPageTest, TheTeamChangesOnceTheServerHasSavedTheEdits) {
  Join();
  for (const bool isSaved : {false, true}) {
    game.Map.Run.Dialogs.ShowDialog("SocialTeamInfoDialog");
    game.Map.WaitForDialog("SocialTeamInfoDialog");
    game.Map.Press("Buttons/Edit");
    EXPECT_EQ(game.Map.Text("Name"), "Ducks") << "the form must be complete when it is first drawn";
    game.Map.WaitForDialog("TeamEditDialog");
    game.Map.Part("Description").Get<InputField>()->SetText("We play");
    game.Map.Press("Save");
    if (isSaved)
      game.Server.Emit("response-edit-team-info", "null,106");
    else
      game.Reject("edit-team-info", TeamError::Other);
    game.Advance(0.5);
    EXPECT_EQ(game.Map.Front(), "");
    EXPECT_EQ(game.Session().JoinedTeam->Desc, isSaved ? "We play" : "");
  }
  EventSender::Dispose();
  EXPECT_EQ(std::ranges::count(EventSender::CachedEvents(), "TeamEdit", &EventSender::CachedEvent::n), 1);
}

TEST_F(TeamPageTest, APlayerCanCreateATeamAfterAnUnansweredRequestToJoinOne) {
  game.Hub().JoinToTeam(106, {JoinReason::JOIN});
  game.Advance(21);  // the game waits for 20 seconds
  game.LogIn();
  OpenForm("Zoo");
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
  game.Advance(5);  // until then, the page would hide that the connection is lost
  game.Server.End(engine::SocketError::ConnectionLost);
  game.LogIn(R"({"id":7,"nick":"Zora"})");
  EXPECT_EQ(game.Hub().State(), SocialState::NotJoinedToAnyTeam) << "the new nickname can't be stored";
  Join();
  EXPECT_EQ(game.Hub().State(), SocialState::JoinedToTeam);
  game.Hub().KickMember(8);
  game.Server.Emit("response-kick-user", R"(null,{"id":8,"nick":"Bo","teamId":106})");
  game.Advance(1);
  EXPECT_FALSE(Page("Loading").Active()) << "Bo has been removed";
  game.Hub().RequestLeaveTeam();
  game.Server.Emit("response-leave-team", R"(null,{"id":7,"nick":"Zoë","teamId":0})");
  game.Advance(1);
  EXPECT_EQ(game.Hub().State(), SocialState::NotJoinedToAnyTeam);
  game.Player.Database.ExecuteQuery("pragma query_only = 0");
}

// The game only loses what it would have stored for later. But it can't create a team, because it couldn't
// charge for it if the response was lost.
TEST_F(TeamPageTest, RequestsAreSentEvenIfTheDiskIsFull) {
  ::support::ExpectFailures();
  SetCoins(900);
  OpenForm();
  game.Player.Database.ExecuteQuery("pragma query_only = 1");
  EXPECT_EQ(CreateTeam(), "");
  EXPECT_EQ(Toast(), engine::Term("Error_TryAgain"));
  game.Hub().JoinToTeam(103, {JoinReason::JOIN});
  game.Reject("join-team", TeamError::LeaderWasAsked);
  EXPECT_EQ(Toast(), engine::Term("Error_Pending"));
  Join();
  Tap("Joined/Chat/Bottom/Ask");
  EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-ask-help"])");
  game.Player.Database.ExecuteQuery("pragma query_only = 0");
}

struct JoinCase {
  const char* Obstacle;  // empty: the team can be joined
  int Count = 49, Level = 0;
  bool InTeam = false, Closed = false;
};

TEST_F(TeamPageTest, ThePlayerIsToldWhyATeamCantBeJoined) {
  for (const JoinCase& testCase :
       {JoinCase{.Obstacle = "This team is full.", .Count = 50},
        {.Obstacle = "This team asks for a higher level.", .Level = 62},
        {.Obstacle = "", .Level = 61, .Closed = true},
        {.Obstacle = "Leave your team before you ask to join this one.", .InTeam = true, .Closed = true}}) {
    SCOPED_TRACE(testCase.Obstacle);
    if (testCase.InTeam) Join();
    PressJoin({.id = 101,
               .name = "Owls",
               .count = testCase.Count,
               .isClosed = testCase.Closed,
               .level = testCase.Level});
    game.Advance(0.1);
    if (*testCase.Obstacle) EXPECT_EQ(Toast(), testCase.Obstacle);
    EXPECT_EQ(game.TakeReceivedEvents(), *testCase.Obstacle ? "" : R"(["request-join-team",101,61])");
    DialogManager::Instance()->ClearAll(true);
    if (!*testCase.Obstacle) game.Reject("join-team", TeamError::LeaderWasAsked);
  }
}

// The new team rejects the player, because it is full or because it once kicked them out. The player must not
// end up without a team.
TEST_F(TeamPageTest, ThePlayerReturnsToTheOldTeamIfTheNewOneRefuses) {
  for (const TeamError refusal : {TeamError::TeamIsFull, TeamError::WasKicked}) {
    SCOPED_TRACE(int(refusal));
    BeginTeamChange();
    game.Server.Emit("response-leave-team", R"(null,{"id":7,"nick":"Zoë","teamId":0})");
    game.Advance(0.1);
    EXPECT_NE(game.TakeReceivedEvents().find(R"(["request-join-team",101,61])"), std::string::npos);
    game.Reject("join-team", refusal);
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
