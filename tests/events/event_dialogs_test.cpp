// Icons and dialogs of timed events on the map.
#include <gtest/gtest.h>

#include "analytics/event_sender.h"
#include "backend/backend_caller.h"
#include "backend/command_manager.h"
#include "backend/network_helper.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/tessary_date_time.h"
#include "data/transaction.h"
#include "dialogs/purchase_success_dialog.h"
#include "engine/clock.h"
#include "engine/http.h"
#include "engine/texts.h"
#include "events/crown_rush_event_manager.h"
#include "events/event_commands.h"
#include "events/event_rewards_dialog.h"
#include "events/team_tournament_event_manager.h"
#include "league/star_tournament_event_manager.h"
#include "shell/addresses.h"
#include "social/page/teams_page.h"
#include "social/social_helper.h"
#include "social/social_session.h"
#include "support/event_fixture.h"
#include "support/expect_failures.h"
#include "support/fake_game_server.h"
#include "support/map_fixture.h"
#include "wire/codec.h"
#include "wire/envelope.h"
#include "wire/star_tournament_messages.h"
#include "wire/team_tournament_messages.h"

namespace game {
namespace {

constexpr int AnimationSteps = 60;  // steps until a dialog or a list has finished its animation
constexpr int64_t User = 7;
constexpr int64_t EventSeconds = 200'000;           // 55:33:20
constexpr int64_t StarGroup = 903, TeamGroup = 77;  // the player's groups in the two tournaments
using enum TournamentEventManager::State;
using support::StarTournamentState;

struct EventDialogsTest : testing::Test {
  ~EventDialogsTest() override {
    Map.reset();
    engine::ResetPerRun();
  }

  // Opens the map for a player in team 3, while the event with the id 12 runs. `state`: the player's stored
  // progress in this or an earlier event.
  MapFixture& Open(int eventType, StoredKey key, const std::string& state,
                   const std::string& prizes = "2000,1000") {
    const auto before = [=](PlayerData& data) {
      NetworkHelper::Connected = true;
      data.User.UserId = User;
      data.User.UpdateUserTeam(3, "Foxes", 3);
      data.FastProperties.SetIsInSocialTeam(true);
      data.SimpleProperties.UpdateOrCreateValueByKey(std::string(key) + "7", state);
      EventDataHelper::Instance()->UpdateEventsFromBackend({support::EventFixture::Event(
          12, eventType, EventSeconds, R"({"rewards":[)" + prizes + R"(],"userRewardLimit":2})")});
    };
    Map.reset();
    Map = std::make_unique<MapFixture>(MapFixture::Setup{.LevelsWon = 24, .BeforeOpening = before});
    return *Map;
  }
  // Opens the map for a player with this place in the star tournament. Only the first place wins a prize.
  MapFixture& OpenWithStarTournament(int rank) {
    return Open(GeneralEventManager::STAR_TOURNAMENT, KeyStarTournament,
                StarTournamentState({.Status = StatusJoined, .GroupId = StarGroup, .Rank = rank}),
                R"({"id":1,"amount":500,"rank":1})");
  }
  MapFixture& OpenWithTeamTournament(const support::TeamTournamentFields& state) {
    return Open(GeneralEventManager::TEAM_TOURNAMENT, KeyTeamTournament, support::TeamTournamentState(state));
  }
  // Opens the map for a player without a team, while events of these types run.
  void OpenWithoutTeam(std::initializer_list<int> eventTypes) {
    std::vector<wire::EventData> events;
    for (const int type : eventTypes)
      events.push_back(support::EventFixture::Event(11 + int(events.size()), type, EventSeconds));
    const auto before = [events](PlayerData& data) {
      data.User.UserId = User;
      EventDataHelper::Instance()->UpdateEventsFromBackend(events);
    };
    Map = std::make_unique<MapFixture>(MapFixture::Setup{.LevelsWon = 24, .BeforeOpening = before});
  }
  // Tells the game the server's time. Without it, the game would request only the time at first.
  void SetServerTime() const {
    TessaryDateTime::UpdateServerTimeAndResetEarnedLifeCount(Clock.UtcMilliseconds(), "");
  }
  // Returns how often the next request to the server asks for the events.
  int64_t CountEventRequests(::support::FakeGameServer& server) const {
    EXPECT_TRUE(Map->StepUntil([&] { return !server.Requests().empty(); })) << "no request arrives";
    return std::ranges::count(server.NextCommands(), wire::MessageTypes::GET_EVENTS_MSG);
  }
  // Plays for some seconds, while the server needs up to four seconds for each response. Returns how often
  // the game requests the events.
  int64_t PlayWithSlowServer(::support::FakeGameServer& server, int seconds) {
    int64_t requested = 0;
    for (int step = 0; step < seconds * 60; ++step) {
      Clock.Advance(engine::StepSeconds);
      Map->Step();
      if (step % (4 * 60) != 0 || server.Requests().empty()) continue;
      requested += std::ranges::count(server.NextCommands(), wire::MessageTypes::GET_EVENTS_MSG);
      server.Respond();
    }
    return requested;
  }
  int Coins() const { return Map->Run.Data->Inventory.GetItemAmount(InventoryItemType::Coins); }

  engine::FakeClock Clock;
  std::unique_ptr<MapFixture> Map;
};

TEST_F(EventDialogsTest, ANewCrownRushOpensItsDialog) {
  const std::string crownsOfTheLastRush = "11:3";
  MapFixture& map = Open(GeneralEventManager::CROWN_RUSH, KeyCrownRush, crownsOfTheLastRush);
  map.WaitForDialog("CrownRushInfoDialog");
  EXPECT_EQ(map.Text("Countdown/Time"), "55:33:20");
  map.Press("Button");
  map.StepUntilSettled();
  const std::string icon = "Pages/Map/Top/CrownRush";
  EXPECT_EQ(map.TextAt(icon + "/Time"), "55:33:20");
  map.Tap(icon);
  map.WaitForDialog("CrownRushInfoDialog");
  map.Press("Close");
  Clock.Advance(EventSeconds);
  map.Step(2);
  EXPECT_FALSE(map.At(icon).Active());
}

TEST_F(EventDialogsTest, AWinMovesTheHandleOfTheCrownRushToTheNextCrown) {
  MapFixture& map = Open(GeneralEventManager::CROWN_RUSH, KeyCrownRush, "12:1");  // one crown
  map.StepUntilSettled();
  GeneralEventManager::CrownRush()->LevelWin();
  map.Tap("Pages/Map/Top/CrownRush");
  map.WaitForDialog("CrownRushInfoDialog");
  map.Step(2 * AnimationSteps);
  EXPECT_NEAR(map.Part("Bar/Handle").WorldPosition().y, map.Part("Stage2").WorldPosition().y, 0.2f);
}

// The player is already on the teams page, looking for a team.
TEST_F(EventDialogsTest, PlayersOnTheTeamsPageArentInvitedToIt) {
  OpenWithoutTeam({GeneralEventManager::TEAM_CHEST, GeneralEventManager::TEAM_TOURNAMENT});
  Map->WaitForDialog("TeamChestJoinTeamDialog");
  Map->Press("Button");
  Map->StepUntilSettled();
  EXPECT_EQ(Map->Front(), "");
  EXPECT_EQ(Map->Pages().GetActivePage(), MapPage::Social);
  Map->Pages().SlideToPosition(0);
  Map->Step(AnimationSteps);
  Map->Manager().StartAnimationFlowOnFocusIn();
  Map->WaitForDialog("TeamTournamentAnnouncementDialog");
}

TEST_F(EventDialogsTest, PlayersWhoAreJoiningATeamArentInvitedToOne) {
  OpenWithoutTeam({GeneralEventManager::STAR_TOURNAMENT, GeneralEventManager::TEAM_CHEST});
  wire::StStatusResponseMessage group{.status = StatusJoined, .groupId = StarGroup, .rank = 1};
  group.members = {{.userId = 8, .nickname = "Ann", .teamId = 9}};
  GeneralEventManager::StarTournament()->UpdateFromBackend(group);
  Map->WaitForDialog("StarTournamentInfoDialog");
  DialogManager::Instance()->ShowDialog("SocialTeamInfoJoinDialog");
  TeamsPage::Open();
  Map->StepUntilSettled();
  EXPECT_EQ(Map->Front(), "");
}

TEST_F(EventDialogsTest, TheNextEventsAreRequestedWhenOneEndsEvenAfterAPause) {
  MapFixture& map = OpenWithStarTournament(4);
  map.StepUntilSettled();
  SetServerTime();
  for (const bool paused : {true, false}) map.Loop.Pause(paused);
  map.Step(10);
  ::support::FakeGameServer server;
  Clock.Advance(EventSeconds);
  EXPECT_EQ(CountEventRequests(server), 1);
}

// Here, the daily bonus changes at almost the same time as the event ends. This updates all icons, but must
// not prevent the request for the next events.
TEST_F(EventDialogsTest, TheNextEventsAreRequestedWhenOneEndsEvenIfTheIconsAreUpdated) {
  Clock.Advance(0.5);
  MapFixture& map = OpenWithStarTournament(4);
  map.StepUntilSettled();
  SetServerTime();
  ::support::FakeGameServer server;
  Clock.Advance(double(GeneralEventManager::StarTournament()->Duration()) - 0.4);
  map.Step();
  map.Run.Data->DailyBonus.AvailabilityChanged();
  Clock.Advance(1);
  EXPECT_EQ(CountEventRequests(server), 1);
}

TEST_F(EventDialogsTest, CrownsDisappearWithTheirRushEvenIfTheIconsAreUpdated) {
  MapFixture& map = Open(GeneralEventManager::CROWN_RUSH, KeyCrownRush, "12:3");  // three crowns
  map.StepUntilSettled();
  const engine::Node& crowns = map.At("Pages/Map/Bottom/LevelButton/Crowns/Crowns");
  ASSERT_TRUE(crowns.Active());
  Clock.Advance(EventSeconds - 0.5);
  map.Run.Data->DailyBonus.AvailabilityChanged();
  Clock.Advance(2);
  map.Step(10);
  EXPECT_FALSE(crowns.Active());
}

// The player won no prize in the last tournament. Their team is already taking part in the next one.
TEST_F(EventDialogsTest, PlayersArentInvitedToATournamentThatTheirTeamHasJoined) {
  using enum wire::MessageTypes;
  OpenWithTeamTournament({.Status = StatusOpen}).StepUntilSettled();
  Clock.Advance(7 * 86400);  // the tournament is long over
  ::support::FakeGameServer server;
  server.Reply(GET_EVENTS_MSG,
               wire::GetEventsResponseMessage{.events = {support::EventFixture::Event(
                                                  13, GeneralEventManager::TEAM_TOURNAMENT, EventSeconds)}});
  server.Reply(TT_STATUS_MSG, wire::TtStatusResponseMessage{.status = StatusOpen});
  CommandList commands;
  AddEventCommands(commands);
  BackendCaller::Send(std::move(commands));
  server.Next();
  server.Respond();
  Map->Step(10);
  EXPECT_EQ(server.NextCommands(), std::vector{TT_STATUS_MSG});
  EXPECT_EQ(Map->Front(), "");
  server.Reply(TT_STATUS_MSG, wire::TtStatusResponseMessage{.status = StatusJoined,
                                                            .groupId = TeamGroup,
                                                            .teamId = 3,
                                                            .teams = {{.teamId = 3}},
                                                            .members = {{.id = User}}});
  server.Respond();
  Map->WaitForDialog("TeamTournamentInfoDialog");
}

// The game must send only one request for the next events, even if the icon of the star tournament is hidden
// because the player hasn't joined it.
TEST_F(EventDialogsTest, TwoTournamentsThatEndTogetherShareOneRequest) {
  constexpr int duration = 9000;
  for (const bool hasJoined : {true, false}) {
    SCOPED_TRACE(hasJoined);
    MapFixture& map = OpenWithTeamTournament({.Status = StatusJoined, .GroupId = TeamGroup});
    support::StarTournamentFields stars{.EventId = 11};
    if (hasJoined) stars = {.EventId = 11, .Status = StatusJoined, .GroupId = StarGroup, .Rank = 4};
    map.Run.Data->SimpleProperties.UpdateOrCreateValueByKey("StarTournament7", StarTournamentState(stars));
    using Event = support::EventFixture;
    EventDataHelper::Instance()->UpdateEventsFromBackend(
        {Event::Event(11, GeneralEventManager::STAR_TOURNAMENT, duration),
         Event::Event(12, GeneralEventManager::TEAM_TOURNAMENT, duration)});
    map.StepUntilSettled();
    SetServerTime();
    ::support::FakeGameServer server;
    Clock.Advance(duration);
    EXPECT_EQ(CountEventRequests(server), 1);
    server.Respond();  // the game sends further requests only now
    EXPECT_EQ(std::ranges::count(server.NextCommands(), wire::MessageTypes::GET_EVENTS_MSG), 0);
  }
}

// The server may still list events that have ended.
TEST_F(EventDialogsTest, EndedEventsOpenNoDialogsAndCauseFewRequests) {
  using enum wire::MessageTypes;
  const int64_t nextDay = Clock.UtcSeconds() + EventSeconds + 80'000;
  const std::string claimedShare =
      support::TeamTournamentState({.Status = StatusOver, .GroupId = TeamGroup, .VisibleUntil = nextDay});
  const std::string claimedPrize =
      StarTournamentState({.Status = StatusOver, .GroupId = StarGroup, .Rank = 4});
  const std::string finishedChest = "12:3:0", oneCrown = "12:1";
  const struct {
    const char* Name;
    int Type;
    StoredKey Key;
    std::string State;
    bool IsInTeam;
  } cases[] = {
      {"team tournament", GeneralEventManager::TEAM_TOURNAMENT, KeyTeamTournament, claimedShare, true},
      {"star tournament", GeneralEventManager::STAR_TOURNAMENT, KeyStarTournament, claimedPrize, false},
      {"team chest", GeneralEventManager::TEAM_CHEST, KeyTeamChestDisplayStatus, finishedChest, false},
      {"crown rush", GeneralEventManager::CROWN_RUSH, KeyCrownRush, oneCrown, false}};
  for (const auto& [name, type, key, state, isInTeam] : cases) {
    SCOPED_TRACE(name);
    MapFixture& map = Open(type, key, state);
    map.Run.Data->FastProperties.SetIsInSocialTeam(isInTeam);
    map.StepUntilSettled();
    SetServerTime();
    ::support::FakeGameServer server;
    server.Reply(GET_EVENTS_MSG,
                 wire::GetEventsResponseMessage{.events = {support::EventFixture::Event(12, type, 0)}});
    server.Reply(ST_STATUS_MSG,
                 wire::StStatusResponseMessage{.status = StatusOver, .groupId = StarGroup, .rank = 4});
    Clock.Advance(EventSeconds + 0.5);
    int64_t requested = 0;
    for (int visit = 0; visit < 3; ++visit) {
      CommandManager::SendGameStartCommands();
      requested += PlayWithSlowServer(server, 20);
      EXPECT_EQ(map.Front(), "") << visit;
      map.Run.Dialogs.CloseCurrentDialog();
    }
    EXPECT_LE(requested, 4) << "at most one request for each visit, and one for the end of the event";
  }
}

// When the callback of a dialog is called, that dialog must no longer count as open. Otherwise the map
// couldn't open the next result.
TEST_F(EventDialogsTest, TheNextResultCanOpenAsSoonAsOneIsClosed) {
  MapFixture& map = Open(GeneralEventManager::CROWN_RUSH, KeyCrownRush, "12:0");
  map.StepUntilSettled();
  bool isOpen = true;
  auto* result = map.Run.Dialogs.ShowDialog<EventRewardsDialog>("StarTournamentRewardsDialog");
  result->PrepareDialog([&] { isOpen = EventRewardsDialog::IsOpen(); }, false);
  map.Step(AnimationSteps);
  result->Close();
  map.Step(AnimationSteps);
  EXPECT_FALSE(isOpen);
}

// The map closes all open dialogs before it shows the results of an event. Their callbacks must still be
// called. Without that, the shop would stay locked after a purchase.
TEST_F(EventDialogsTest, DialogsThatAreClosedForAResultCallTheirCallbacks) {
  MapFixture& map = OpenWithStarTournament(1);
  map.StepUntilSettled();
  bool isRead = false;
  map.Run.Dialogs.ShowDialog<PurchaseSuccessDialog>("PurchaseSuccessDialog")
      ->Init(InventoryItemType::Coins, [&](auto) { isRead = true; });
  Clock.Advance(EventSeconds);
  GeneralEventManager::StarTournament()->UpdateFromBackend(
      {.status = StatusJoined, .groupId = StarGroup, .rank = 1});
  map.Manager().StartAnimationFlowOnFocusIn();
  EXPECT_TRUE(map.StepUntil([&] { return map.Front() == "StarTournamentRewardsDialog"; }));
  EXPECT_TRUE(isRead);
  map.WaitForDialog("");  // without a server, there is no result to show
}

// If the prize is paid while its dialog is still open, a tap on the dialog's button must not report the claim
// to analytics again.
TEST_F(EventDialogsTest, APrizeOfTheStarTournamentIsReportedOnce) {
  MapFixture& map = OpenWithStarTournament(1);
  map.StepUntilSettled();
  StarTournamentEventManager& event = *GeneralEventManager::StarTournament();
  event.Leaderboard = {{.userId = User}};
  Clock.Advance(EventSeconds);
  ::support::FakeGameServer server;
  map.Run.Dialogs.ShowDialog("StarTournamentRewardsDialog");
  server.Reply(wire::MessageTypes::ST_STATUS_MSG,
               wire::StStatusResponseMessage{.status = StatusJoined, .groupId = StarGroup, .rank = 1});
  server.Reply(wire::MessageTypes::ST_CLAIM_MSG, wire::StClaimResponseMessage{.success = 1});
  const auto respondToAll = [&] {
    while (!server.NextCommands().empty()) server.Respond();
    map.Step(AnimationSteps);
  };
  respondToAll();
  event.ClaimRewards([](bool) {});
  respondToAll();
  ASSERT_EQ(event.Status(), StatusOver);
  map.Press("Button");
  map.Step(AnimationSteps);
  EventSender::Dispose();
  for (const auto& reported : EventSender::CachedEvents()) EXPECT_NE(reported.n, "STClaim");
}

TEST_F(EventDialogsTest, TheResultOfTheStarTournamentCanStillBeSeenAfterTheClaim) {
  using enum wire::MessageTypes;
  MapFixture& map = OpenWithStarTournament(1);
  map.StepUntilSettled();
  SetServerTime();
  Clock.Advance(EventSeconds);
  GeneralEventManager::StarTournament()->Leaderboard = {{.userId = User}};
  ::support::FakeGameServer server;
  server.Reply(ST_STATUS_MSG,
               wire::StStatusResponseMessage{.status = StatusJoined, .groupId = StarGroup, .rank = 1});
  server.Reply(ST_CLAIM_MSG, wire::StClaimResponseMessage{.success = 1});
  const auto respondToAll = [&] {
    map.Step(2 * AnimationSteps);
    while (!server.NextCommands().empty()) server.Respond();
  };
  respondToAll();  // the icon has requested the next events
  map.Run.Dialogs.ShowDialog("StarTournamentRewardsDialog");
  respondToAll();
  map.Press("Button");
  respondToAll();
  ASSERT_TRUE(GeneralEventManager::StarTournament());
  EXPECT_TRUE(GeneralEventManager::StarTournament()->IsClaimed());
  CommandManager::SendGameStartCommands();
  EXPECT_FALSE(GeneralEventManager::StarTournament());
}

TEST_F(EventDialogsTest, AResultOfTheStarTournamentWithoutAPrizeIsShownOnce) {
  MapFixture& map = OpenWithStarTournament(2);
  map.StepUntilSettled();
  StarTournamentEventManager& event = *GeneralEventManager::StarTournament();
  event.Leaderboard = {{.userId = 8, .starCount = 9}, {.userId = User}};
  Clock.Advance(EventSeconds);
  ::support::FakeGameServer server;
  server.Reply(wire::MessageTypes::ST_STATUS_MSG,
               wire::StStatusResponseMessage{.status = StatusJoined, .groupId = StarGroup, .rank = 2});
  map.Run.Dialogs.ShowDialog("StarTournamentRewardsDialog");
  while (!server.NextCommands().empty()) server.Respond();
  map.Step(AnimationSteps);
  ASSERT_TRUE(event.ShouldShowClaimButton());
  map.Press("Button");
  EXPECT_FALSE(event.ShouldShowClaimButton());
}

// --- The team tournament ---

struct TeamTournamentDialogsTest : EventDialogsTest {
  // Opens the map after the end of a tournament, before the player has claimed their share of the prize.
  MapFixture& OpenWithUnclaimedShare() {
    return OpenWithTeamTournament({.Status = StatusOver, .GroupId = TeamGroup});
  }
  // The player's share of the first prize: 2000 coins for 3 members, rounded up to tens.
  static constexpr int Share = 670;

  // Numbers of stars with which the player's team is first, or third. Only two places have a prize.
  static constexpr int StarsOfFirst = 20, StarsOfThird = 1;

  // Delivers the status of the tournament just before the dialog would request it from the server.
  static void ReceiveStatus(int status, int ownStars = StarsOfFirst, bool isExcluded = false) {
    wire::TtStatusResponseMessage reply{
        .status = status, .groupId = TeamGroup, .teamId = 3, .disabled = isExcluded, .count = 3};
    reply.teams = {{.teamId = 9, .teamName = "Owls", .starCount = 20},
                   {.teamId = 4, .teamName = "Bears", .starCount = 5},
                   {.teamId = 3, .teamName = "Foxes", .starCount = ownStars}};
    reply.members = {{.id = 8, .nick = "Ann", .progress = 5, .disabled = 1},
                     {.id = User, .nick = "Zoe", .progress = 9},
                     {.id = 6, .nick = "Joe", .progress = 6}};
    GeneralEventManager::TeamTournament()->UpdateFromBackend(reply);
  }
  // Responds to the claim. `agrees`: whether the game server accepts it.
  static void RespondToClaim(engine::FakeHttp& http, bool agrees) {
    for (int i = 0; i < 30 && http.Requests().empty(); ++i) engine::Loop::Instance()->Step();
    wire::GenericMessage reply;
    reply.type = wire::MessageTypes::TT_CLAIM_RESPONSE;
    reply.data = wire::Write(wire::TtClaimResponseMessage{.success = agrees});
    wire::Response response;
    response.messages = {reply};
    http.Respond(200, wire::Write(response));
  }
  // Returns the text of all rows in a list, from top to bottom.
  std::string Rows(const std::string& list) {
    std::map<float, std::string> rows;
    Map->Part(list + "/Rows/Content").ForEachChild([&](engine::Node& row) {
      std::string text;
      for (const engine::Label* label : row.GetAllInChildren<engine::Label>()) text += label->Text() + " ";
      rows[-row.Position().y] = text;
    });
    std::string all;
    for (const auto& [y, text] : rows) all += text + "| ";
    return all;
  }
};

TEST_F(TeamTournamentDialogsTest, BothListsAreSorted) {
  MapFixture& map = OpenWithTeamTournament({.Status = StatusOpen});
  ReceiveStatus(StatusJoined);
  map.WaitForDialog("TeamTournamentInfoDialog");
  EXPECT_EQ(Rows("Teams"), "20 Foxes 2,000 | 20 Owls 1,000 | 5 Bears | ");
  map.Press("MembersTab");
  map.Step(AnimationSteps);
  EXPECT_EQ(Rows("Members"), "1 9 Zoe | 2 6 Joe | Without a share | 3 5 Ann | ");
}

TEST_F(TeamTournamentDialogsTest, PlayersCanJoinATeamFromTheList) {
  MapFixture& map = OpenWithTeamTournament({.Status = StatusOpen});
  ReceiveStatus(StatusJoined);
  map.WaitForDialog("TeamTournamentInfoDialog");
  const std::string row = "Teams/Rows/Content/TeamTournamentTeamEntry";
  map.Press(row);
  map.Step(AnimationSteps);
  map.Press(row + "/Layout/View/Down/KickButton");
  EXPECT_TRUE(SocialHelper::Instance()->CurrentSession)
      << "without a session, the button couldn't join a team";
  map.WaitForDialog("SocialTeamInfoJoinDialog");
  map.WaitForDialog("TeamTournamentInfoDialog");  // the server sends no data about the team

  // When the player has joined a team, the game opens the teams page.
  DialogManager::Instance()->ShowDialog("SocialTeamInfoJoinDialog");
  TeamsPage::Open();
  map.StepUntilSettled();
  map.Step(AnimationSteps);
  EXPECT_EQ(map.Front(), "");
  EXPECT_EQ(map.Pages().GetActivePage(), MapPage::Social);
}

TEST_F(TeamTournamentDialogsTest, TheShareIsPaidWhenTheServerAgrees) {
  for (const bool agrees : {false, true}) {
    SCOPED_TRACE(agrees);
    MapFixture& map = OpenWithUnclaimedShare();
    ReceiveStatus(StatusOver);
    map.WaitForDialog("TeamTournamentRewardDialog");
    EXPECT_EQ(map.Text("Result/Place/Rank"), "# 1");
    EXPECT_EQ(map.Text("Result/Prize/Amount"), std::to_string(Share));
    SetAddress("GameServer", "http://127.0.0.1/");
    const int before = Coins();
    engine::FakeHttp http;
    map.Press("Button");
    map.Step(3);
    EXPECT_EQ(map.Front(), "TeamTournamentRewardDialog") << "the dialog must stay open until the response";
    RespondToClaim(http, agrees);
    map.StepUntilSettled();
    EXPECT_EQ(Coins(), before + (agrees ? Share : 0));
    EXPECT_EQ(GeneralEventManager::TeamTournament()->ShouldShowClaimButton(), !agrees);
  }
}

TEST_F(TeamTournamentDialogsTest, AResponseBehindAnotherDialogPaysOnceAndTheCoinsFlyLater) {
  MapFixture& map = OpenWithUnclaimedShare();
  ReceiveStatus(StatusOver);
  map.WaitForDialog("TeamTournamentRewardDialog");
  SetAddress("GameServer", "http://127.0.0.1/");
  const int before = Coins();
  engine::FakeHttp http;
  map.Press("Button");
  map.Run.Dialogs.ShowDialog("NoConnectionDialog");
  RespondToClaim(http, true);
  map.Step(AnimationSteps);
  EXPECT_EQ(Coins(), before + Share);
  map.Run.Dialogs.CloseCurrentDialog();
  map.WaitForDialog("TeamTournamentRewardDialog");
  map.Press("Button");
  map.StepUntilSettled();
  EXPECT_EQ(Coins(), before + Share);
  EXPECT_EQ(map.Run.Data->Inventory.DelayedCoins, 0);
}

// The result is shown as soon as the server has sent it, even if the tournament is still running by the
// device's clock.
TEST_F(TeamTournamentDialogsTest, AResultWithoutAPrizeIsShownOnce) {
  MapFixture& map = OpenWithUnclaimedShare();
  ReceiveStatus(StatusOver, StarsOfThird);
  map.WaitForDialog("TeamTournamentRewardDialog");
  ASSERT_GT(GeneralEventManager::TeamTournament()->Duration(), 0);
  EXPECT_TRUE(map.Part("Result/NoReward").Active()) << "the third place has no prize";
  map.Press("Button");
  map.StepUntilSettled();
  EXPECT_FALSE(GeneralEventManager::TeamTournament()->ShouldShowClaimButton());
}

// The player has left the team for a while, on another phone.
TEST_F(TeamTournamentDialogsTest, AnExcludedPlayerIsntShownAPrize) {
  MapFixture& map = OpenWithUnclaimedShare();
  ReceiveStatus(StatusOver, StarsOfFirst, true);
  map.Run.Dialogs.ShowDialog("TeamTournamentRewardDialog");
  map.WaitForDialog("TeamTournamentRewardDialog");
  EXPECT_TRUE(map.Part("Result/NoReward").Active());
}

// The disk becomes full while the dialog with the result is open.
TEST_F(TeamTournamentDialogsTest, TheMapStaysUsableIfNothingCanBeStored) {
  enum Case { BeforeTheRequest, BeforeTheResponse, BeforeTheCommit, WithoutAPrize };
  for (const Case test : {BeforeTheRequest, BeforeTheResponse, BeforeTheCommit, WithoutAPrize}) {
    SCOPED_TRACE(test);
    const bool sendsRequest = test == BeforeTheResponse || test == BeforeTheCommit;
    ::support::ExpectFailures();
    MapFixture& map = OpenWithUnclaimedShare();
    ReceiveStatus(StatusOver, test == WithoutAPrize ? StarsOfThird : StarsOfFirst);
    map.WaitForDialog("TeamTournamentRewardDialog");
    Clock.Advance(EventSeconds);
    SetAddress("GameServer", "http://127.0.0.1/");
    const int before = Coins();
    engine::FakeHttp http;
    const auto fillDisk = [&] { map.Run.Data->Database.ExecuteQuery("pragma query_only = 1"); };
    if (!sendsRequest) fillDisk();
    map.Press("Button");
    map.Step(3);
    {
      std::optional<Transaction> isLost;
      if (test == BeforeTheCommit) isLost.emplace(map.Run.Data->Database);
      if (test == BeforeTheResponse) fillDisk();
      if (sendsRequest) RespondToClaim(http, true);
    }
    if (test != WithoutAPrize) {
      map.Step();
      EXPECT_EQ(map.TextAt("Toast/Message/Text"), engine::Term("Error_Connection"));
    }
    map.StepUntilSettled();
    EXPECT_EQ(map.Front(), "");
    EXPECT_TRUE(map.CanTap());
    EXPECT_EQ(Coins(), before);
  }
}

TEST_F(TeamTournamentDialogsTest, TheDialogsDontWaitForEverWithoutTheServer) {
  MapFixture& map = OpenWithUnclaimedShare();
  EXPECT_TRUE(map.StepUntil([&] { return map.Front() == "TeamTournamentRewardDialog"; }));
  map.StepUntilSettled();
  EXPECT_EQ(map.Front(), "");
}

}  // namespace
}  // namespace game
