// The team tournament, from its announcement to the day after the claim.
#include <gtest/gtest.h>

#include "backend/backend_caller.h"
#include "backend/command_manager.h"
#include "data/keys.h"
#include "data/tessary_date_time.h"
#include "events/event_commands.h"
#include "events/notifications.h"
#include "events/team_tournament_commands.h"
#include "events/team_tournament_event_manager.h"
#include "league/champions_league_helper.h"
#include "social/dialogs/tournament_warning.h"
#include "support/event_fixture.h"
#include "support/expect_failures.h"
#include "support/fake_game_server.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

constexpr int Day = 86400;
constexpr int MinJoinSeconds = 90000;    // nobody can join a tournament that ends this soon
constexpr int64_t Team = 3, Group = 77;  // the player's team and its group in the tournament
using enum TournamentEventManager::State;
using support::TeamTournamentState;

struct TeamTournamentTest : testing::Test, support::EventFixture {
  static constexpr const char* Key = "TeamTournament7";
  static constexpr const char* TempKey = "TempTeamTournamentTeamTournament7";

  TeamTournamentTest() {
    WinLevels(21);
    Data.FastProperties.SetIsInSocialTeam(true);
  }
  TeamTournamentEventManager& Begin(const std::string& stored = "", int64_t duration = 2 * Day,
                                    int64_t id = 12) {
    if (!stored.empty()) Store(Key, stored);
    Announce({Event(id, GeneralEventManager::TEAM_TOURNAMENT, duration,
                    R"({"rewards":[1000],"userRewardLimit":5})")});
    return *GeneralEventManager::TeamTournament();
  }
  // Starts a tournament in which the player's team has won a prize that the player hasn't claimed yet.
  TeamTournamentEventManager& BeginWithUnclaimedShare(int64_t duration = 2 * Day) {
    return Begin(TeamTournamentState({.Status = StatusOver, .GroupId = Group}), duration);
  }
  // Returns the server's response about the player's team, which has won 10 stars, 4 of them by the player.
  static wire::TtStatusResponseMessage Reply(int status, bool isClaimed = false) {
    wire::TtStatusResponseMessage reply{
        .status = status, .groupId = Group, .teamId = Team, .claimed = isClaimed, .count = 3};
    reply.teams = {{.teamId = Team, .teamName = "Foxes", .starCount = 10}};
    reply.members = {{.id = User, .nick = "Zoe", .progress = 4}};
    return reply;
  }
  // Returns the response if the team didn't take part.
  static wire::TtStatusResponseMessage ReplyWithoutGroup() {
    wire::TtStatusResponseMessage reply = Reply(StatusOpen);
    reply.groupId = 0;
    return reply;
  }
};

TEST_F(TeamTournamentTest, TheStoredStateDecidesHowATournamentStarts) {
  // The texts contain the fields of support::TeamTournamentFields in their order.
  const struct {
    const char *Text, *Expected;
    bool Announces;
  } cases[] = {{"", "12:0:0:0:0", true},               // the player's first tournament
               {"11:1:77:0:0", "12:0:0:0:0", true},    // the team didn't take part in the last one
               {"11:3:77:5:0", "12:0:0:0:0", true},    // the last prize was claimed
               {"11:3:77:0:0", "11:3:77:0:0", false},  // the last prize can still be claimed
               {"12:3:77:0:0", "12:3:77:0:0", false},  // the game was restarted during this tournament
               {"12:3:77", "12:0:0:0:0", false}};      // damaged: some fields are missing
  for (const auto& [text, expected, announces] : cases) {
    SCOPED_TRACE(text);
    Events.ResetAndRemoveEvent(GeneralEventManager::TEAM_TOURNAMENT, 12);
    EXPECT_EQ(Begin(text).ShouldShowAnnouncementPopup(), announces);
    EXPECT_EQ(Stored(Key), expected);
  }
}

TEST_F(TeamTournamentTest, TheIconIsShownAsLongAsTheTournamentConcernsThePlayer) {
  TeamTournamentEventManager& event = Begin("", MinJoinSeconds + 1);
  EXPECT_TRUE(event.ShouldShowDisplayButton());
  Clock.Advance(1);
  EXPECT_FALSE(event.ShouldShowDisplayButton()) << "too late to join";
  event.UpdateFromBackend(Reply(StatusJoined));
  EXPECT_TRUE(event.ShouldShowDisplayButton());
  EXPECT_TRUE(event.ShouldShowInfoPopup());

  Clock.Advance(MinJoinSeconds);
  EXPECT_EQ(GeneralEventManager::TeamTournament(), &event) << "the prize can still be claimed";
  event.UpdateFromBackend(Reply(StatusOver));
  EXPECT_TRUE(event.ShouldShowClaimButton());
  EXPECT_TRUE(TournamentWarning::CanLosePrize()) << "leaving the team now would cost the share";
  event.UpdateFromBackend(Reply(StatusOver, true));
  EXPECT_FALSE(event.ShouldShowClaimButton());
  EXPECT_FALSE(TournamentWarning::CanLosePrize());
  Clock.Advance(Day - 1);
  EXPECT_EQ(GeneralEventManager::TeamTournament(), &event) << "the result must stay visible for a day";
  Clock.Advance(1);
  EXPECT_FALSE(GeneralEventManager::TeamTournament());
  EXPECT_EQ(Stored(Key), "");
}

// The server may still list a tournament that has ended.
TEST_F(TeamTournamentTest, AnEndedTournamentIsntAnnouncedAgain) {
  Clock.Advance(0.5);  // the server omits fractions of seconds
  TeamTournamentEventManager& event = Begin("", 0);
  event.UpdateFromBackend(Reply(StatusOver, true));
  EXPECT_TRUE(event.ShouldShowDisplayButton());
  EXPECT_FALSE(event.ShouldShowAnnouncementPopup());
}

TEST_F(TeamTournamentTest, TheStateOfTheTeamComesFromTheServer) {
  TeamTournamentEventManager& event = Begin(TeamTournamentState({.Status = StatusJoined, .GroupId = 55}));
  event.UpdateFromBackend(Reply(StatusJoined));
  EXPECT_TRUE(event.ShouldShowInfoPopup()) << "the team is in a new group";
  EXPECT_FALSE(event.ShouldShowAnnouncementPopup());
  EXPECT_EQ(Events.Reminders().at(0).SecondsLeft, 2 * Day) << "there must be a reminder of the end";
  EXPECT_EQ(event.RewardedMemberCount, 5)
      << "the coins of small teams must be split as if they had 5 members";
  EXPECT_EQ(Data.User.TeamName(), "Foxes");
  EXPECT_EQ(Stored(Key), TeamTournamentState({.Status = StatusJoined, .GroupId = Group}));
  EXPECT_FALSE(event.ShouldUpdateFromBackend());
  Clock.Advance(11);
  EXPECT_TRUE(event.ShouldUpdateFromBackend()) << "after ten seconds, the ranking may have changed";
}

TEST_F(TeamTournamentTest, PlayersWhoLeaveTheirTeamAreExcluded) {
  TeamTournamentEventManager& event = Begin(TeamTournamentState({.Status = StatusJoined, .GroupId = Group}));
  event.LeaveTeam(true);
  EXPECT_EQ(Stored(Key), TeamTournamentState({.IsExcluded = true}));
  EXPECT_FALSE(event.ShouldShowDisplayButton());
}

TEST_F(TeamTournamentTest, PlayersLoseTheirTeamIfTheServerReportsNone) {
  TeamTournamentEventManager& event = Begin(TeamTournamentState({.IsExcluded = true}));
  Data.User.UpdateUserTeam(Team, "Foxes", 1);
  wire::TtStatusResponseMessage reply = Reply(StatusJoined);
  reply.teamId = 0;
  event.UpdateFromBackend(reply);
  EXPECT_EQ(Data.User.TeamId(), 0);
  EXPECT_EQ(Stored(Key), TeamTournamentState({}));
}

TEST_F(TeamTournamentTest, ALateResponseDoesntReturnThePlayerToTheLastTeam) {
  ::support::FakeGameServer server;
  Data.User.UpdateUserTeam(Team, "Foxes", 1);
  TeamTournamentEventManager& event = Begin(TeamTournamentState({.Status = StatusJoined, .GroupId = Group}));
  server.Reply(wire::MessageTypes::TT_STATUS_MSG, Reply(StatusJoined));
  BackendCaller::Send<TtGetStatusCommand>(12, Group, Team);
  server.Next();
  event.LeaveTeam(true);
  Data.User.UpdateUserTeam(0, "", 0);
  server.Respond();
  EXPECT_EQ(Data.User.TeamId(), 0);
}

TEST_F(TeamTournamentTest, AnUnclaimedPrizeIsKeptForThePlayersReturn) {
  Data.User.UpdateUserTeam(Team, "Foxes", 1);
  BeginWithUnclaimedShare(1);
  Clock.Advance(1);
  Data.Resets.ResetAll();
  EXPECT_TRUE(StoredEventIds().empty());
  EXPECT_NE(Stored(TempKey), "");
  Data.User.UserId = 8;
  TeamTournamentEventManager::InsertTempEvents();
  EXPECT_TRUE(StoredEventIds().empty()) << "the prize belongs to another player";
  Data.User.UserId = User;
  TeamTournamentEventManager::InsertTempEvents();
  EXPECT_EQ(Stored(TempKey), "");
  EXPECT_TRUE(GeneralEventManager::TeamTournament()) << "the player's levels haven't arrived yet";
  WinLevels(21);
  EXPECT_EQ(GeneralEventManager::TeamTournament()->Status(), StatusOver);
}

TEST_F(TeamTournamentTest, ADamagedEventThatWasKeptIsDeleted) {
  Store(TempKey, "{ broken");
  TeamTournamentEventManager::InsertTempEvents();
  EXPECT_EQ(Stored(TempKey), "");
}

// The player may win a share of the prize while the game is in the background, because other team members are
// playing.
TEST_F(TeamTournamentTest, AShareUnknownToTheGameIsRequestedFromTheServer) {
  Data.User.UpdateUserTeam(Team, "Foxes", 1);
  ::support::FakeGameServer server;
  server.Reply(wire::MessageTypes::GET_EVENTS_MSG,
               wire::GetEventsResponseMessage{.events = {Event(12, GeneralEventManager::TEAM_TOURNAMENT)}});
  BackendCaller::Send<GetEventsCommand>();
  server.Respond();
  EXPECT_EQ(server.Body<wire::TtStatusMessage>().eventId, 12) << "the state of a new event must be requested";
  Clock.Advance(2 * Day);
  TeamTournamentEventManager* event = GeneralEventManager::TeamTournament();
  ASSERT_TRUE(event);
  EXPECT_FALSE(event->ShouldShowDisplayButton());
  event->UpdateFromBackend(Reply(StatusOver));
  EXPECT_TRUE(event->ShouldShowClaimButton());
  event->UpdateFromBackend(ReplyWithoutGroup());
  EXPECT_FALSE(GeneralEventManager::TeamTournament()) << "there is no share to claim";
}

// The server has granted the player's share of the prize, but the response was lost.
TEST_F(TeamTournamentTest, AShareIsNotLostWithTheResponse) {
  TeamTournamentEventManager& event = BeginWithUnclaimedShare();
  ::support::FakeGameServer server;
  for (const bool triesAgain : {true, true, false}) {
    event.ClaimRewards(1, [](bool success) { EXPECT_FALSE(success); });
    server.Next();
    triesAgain ? server.Respond({.Result = engine::HttpResult::ConnectionTimedOut}) : server.Respond();
    event.UpdateFromBackend(Reply(StatusOver, true));
    EXPECT_EQ(event.ShouldShowClaimButton(), triesAgain)
        << "after a refusal, there must be no further attempt";
  }
}

// After a timeout, the game sends the claim again, in case the server has missed it. Otherwise the share
// could be claimed again on a second phone.
TEST_F(TeamTournamentTest, AShareIsPaidOnceEvenIfTheServerDoesntRespond) {
  TeamTournamentEventManager& event = BeginWithUnclaimedShare();
  ::support::FakeGameServer server;
  int paid = 0;
  event.ClaimRewards(1, [&](bool success) { paid += success; });
  server.Next();
  server.Respond({.Result = engine::HttpResult::TimedOut, .RequestSent = true});
  EXPECT_EQ(paid, 1);
  event.UpdateFromBackend(Reply(StatusOver));
  EXPECT_FALSE(event.ShouldShowClaimButton());
  EXPECT_EQ(server.Body<wire::TtClaimMessage>().rank, 1);
}

TEST_F(TeamTournamentTest, InvalidPrizesDontCountAsNoPrizes) {
  const struct {
    const char* Text;
    bool IsValid;
    std::vector<int> Rewards;
  } cases[] = {{"", true, {}},
               {R"({"rewards":[],"userRewardLimit":5})", true, {}},
               {R"({"rewards":[1000,"6OO",400]})", true, {1000, 0, 400}},
               {R"({"rewards":[1000,-600,4e9]})", true, {1000, 0, 0}},
               {R"({"rewards":[1000,600})", false, {}},
               {R"({"rewards":["1000"]})", false, {}},
               {R"({"reward":[1000]})", false, {}},
               {R"({"rewards":{"1":1000}})", false, {}},
               {R"({"rewards":[1000],"userRewardLimit":5000})", false, {}}};
  wire::EventData event = Event(12, GeneralEventManager::TEAM_TOURNAMENT);
  for (const auto& [text, isReadable, rewards] : cases) {
    SCOPED_TRACE(text);
    event.data = text;
    ++event.version;
    Announce({event});
    EXPECT_EQ(GeneralEventManager::TeamTournament()->ArePrizesKnown(), isReadable);
    EXPECT_EQ(GeneralEventManager::TeamTournament()->Config().rewards, rewards);
  }
}

// If the server has throttled the request for the tournament's state, the map sends it again when it opens.
TEST_F(TeamTournamentTest, AThrottledRequestIsRepeatedWhenTheMapOpensAgain) {
  const ChampionsLeagueHelper league;
  TeamTournamentEventManager& event = Begin(TeamTournamentState({.Status = StatusJoined, .GroupId = Group}));
  TessaryDateTime::UpdateServerTimeAndResetEarnedLifeCount(Clock.UtcMilliseconds(), "");
  TessarySceneManager::CurrentScene = Scenes::Map;
  ::support::FakeGameServer server;
  for (const bool isThrottled : {false, true}) {
    if (isThrottled) event.ThrottledByBackend();
    CommandManager::SendGameStartCommands();
    EXPECT_EQ(std::ranges::count(server.NextCommands(), wire::MessageTypes::TT_STATUS_MSG), isThrottled);
    server.Respond();
  }
}

// The server may report by mistake that a tournament doesn't exist. So the game waits for a day before it
// ends the tournament.
TEST_F(TeamTournamentTest, ATournamentUnknownToTheServerEndsAfterADay) {
  Data.User.UpdateUserTeam(Team, "Foxes", 1);
  BeginWithUnclaimedShare(1);
  Clock.Advance(1);
  ::support::FakeGameServer server;
  const auto receive = [&](const wire::TtStatusResponseMessage& reply) {
    server.Reply(wire::MessageTypes::TT_STATUS_MSG, reply);
    BackendCaller::Send<TtGetStatusCommand>(12, Group, Team);
    server.Respond();
    return GeneralEventManager::TeamTournament();
  };
  EXPECT_TRUE(receive(Reply(StatusError))->IsUnknownToBackend());
  Clock.Advance(Day);
  EXPECT_FALSE(receive(Reply(StatusOver))->IsUnknownToBackend());
  EXPECT_TRUE(receive(Reply(StatusError)));
  Clock.Advance(Day - 1);
  EXPECT_TRUE(receive(Reply(StatusError)));
  Clock.Advance(1);
  EXPECT_FALSE(receive(Reply(StatusError)));
  EXPECT_TRUE(StoredEventIds().empty());

  // The server refuses requests about a deleted tournament. After a day, the game deletes the tournament,
  // too.
  server.Refuse(wire::MessageTypes::TT_STATUS_MSG, wire::ResultCodes::RESULT_FAIL_GENERIC);
  for (const std::string& state : {TeamTournamentState({.Status = StatusOver, .GroupId = Group}),
                                   TeamTournamentState({.Status = StatusOpen})}) {
    SCOPED_TRACE(state);
    Begin(state, 1);
    Clock.Advance(1);
    EXPECT_TRUE(receive({}));
    Clock.Advance(Day);
    EXPECT_FALSE(receive({}));
  }
}

TEST_F(TeamTournamentTest, ANewerTournamentWaitsForTheClaim) {
  TeamTournamentEventManager& event = BeginWithUnclaimedShare();
  Begin("", 2 * Day, 13);
  EXPECT_EQ(event.EventId(), 12);
  event.UpdateFromBackend(Reply(StatusOver, true));
  Events.ProcessEligibleEvents(GeneralEventManager::TEAM_TOURNAMENT);
  EXPECT_EQ(GeneralEventManager::TeamTournament()->EventId(), 13);
  EXPECT_EQ(Stored(Key), TeamTournamentState({.EventId = 13}));
}

// The disk is full when the result arrives. The older state is restored after the next rollback.
TEST_F(TeamTournamentTest, ANewerTournamentWaitsForAResultThatCouldntBeStored) {
  Data.User.UpdateUserTeam(3, "Foxes", 1);
  TeamTournamentEventManager& event = Begin("12:1:0:0:0");
  Clock.Advance(2 * Day);
  Data.Database.ExecuteQuery("pragma query_only = 1");
  EXPECT_THROW(event.UpdateFromBackend(Reply(StatusOver)), SqliteException);
  Data.Database.ExecuteQuery("pragma query_only = 0");
  Data.Database.CacheInvalidated();
  EXPECT_EQ(Begin("", 2 * Day, 13).EventId(), 12);
}

// The old tournament stays active until the server reports that there is no prize to claim. Then the new
// tournament starts.
TEST_F(TeamTournamentTest, ANewerTournamentStartsIfTheLastOneHasNoPrize) {
  using enum wire::MessageTypes;
  Data.User.UpdateUserTeam(Team, "Foxes", 1);
  Begin(TeamTournamentState({.Status = StatusOpen}));
  Clock.Advance(7 * Day);
  ::support::FakeGameServer server;
  server.Reply(GET_EVENTS_MSG, wire::GetEventsResponseMessage{
                                   .events = {Event(13, GeneralEventManager::TEAM_TOURNAMENT, Day)}});
  server.Reply(TT_STATUS_MSG, ReplyWithoutGroup());
  CommandList commands;
  AddEventCommands(commands);
  BackendCaller::Send(std::move(commands));
  server.Next();
  server.Respond();
  ASSERT_TRUE(GeneralEventManager::TeamTournament());
  EXPECT_EQ(GeneralEventManager::TeamTournament()->EventId(), 13);
}

}  // namespace
}  // namespace game
