// The tournament of teams, from its announcement to the day after the claim.
#include <gtest/gtest.h>

#include "app/notifications.h"
#include "backend/backend_caller.h"
#include "backend/command_manager.h"
#include "data/keys.h"
#include "events/event_commands.h"
#include "events/team_tournament_commands.h"
#include "events/team_tournament_event_manager.h"
#include "league/champions_league_helper.h"
#include "shell/tessary_date_time.h"
#include "social/dialogs/tournament_warning.h"
#include "support/event_bench.h"
#include "support/expect_failures.h"
#include "support/hand_game_server.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

constexpr int Day = 86400, LastCall = 90000;
using enum TournamentEventManager::State;

struct TeamTournamentTest : testing::Test, support::EventBench {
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
  // Team 3 has won 10 stars, of which the player has 4.
  static wire::TtStatusResponseMessage Reply(int status, int64_t group = 77, int claimed = 0) {
    wire::TtStatusResponseMessage reply{
        .status = status, .groupId = group, .teamId = 3, .claimed = claimed, .count = 3};
    reply.teams = {{.teamId = 3, .teamName = "Foxes", .starCount = 10}};
    reply.members = {{.id = User, .nick = "Zoe", .progress = 4}};
    return reply;
  }
};

TEST_F(TeamTournamentTest, WhatIsStoredDecidesHowItBegins) {
  const struct {
    const char *Text, *Then;
    bool Announces;
  } cases[] = {{"", "12:0:0:0:0", true},
               {"11:1:77:0:0", "12:0:0:0:0", true},
               {"12:3:77:0:0", "12:3:77:0:0", false},
               {"11:3:77:0:0", "11:3:77:0:0", false},  // its prize still waits
               {"11:3:77:5:0", "12:0:0:0:0", true},
               {"12:3:77", "12:0:0:0:0", false}};
  for (const auto& [text, then, announces] : cases) {
    SCOPED_TRACE(text);
    Events.ResetAndRemoveEvent(GeneralEventManager::TEAM_TOURNAMENT, 12);
    EXPECT_EQ(Begin(text).ShouldShowAnnouncementPopup(), announces);
    EXPECT_EQ(Stored(Key), then);
  }
}

TEST_F(TeamTournamentTest, ItCanBeSeenAsLongAsItConcernsThePlayer) {
  TeamTournamentEventManager& event = Begin("", LastCall + 1);
  EXPECT_TRUE(event.ShouldShowDisplayButton());
  Clock.Advance(1);
  EXPECT_FALSE(event.ShouldShowDisplayButton()) << "too late to join";
  event.UpdateFromBackend(Reply(StatusJoined));
  EXPECT_TRUE(event.ShouldShowDisplayButton());
  EXPECT_TRUE(event.ShouldShowInfoPopup());

  Clock.Advance(LastCall);
  EXPECT_EQ(GeneralEventManager::TeamTournament(), &event) << "the prize waits";
  event.UpdateFromBackend(Reply(StatusOver));
  EXPECT_TRUE(event.ShouldShowClaimButton());
  EXPECT_TRUE(TournamentWarning::IsPlaying()) << "who leaves the team now loses the share";
  event.UpdateFromBackend(Reply(StatusOver, 77, 1));
  EXPECT_FALSE(event.ShouldShowClaimButton());
  EXPECT_FALSE(TournamentWarning::IsPlaying());
  Clock.Advance(Day - 1);
  EXPECT_EQ(GeneralEventManager::TeamTournament(), &event) << "the result can be seen for a day";
  Clock.Advance(1);
  EXPECT_FALSE(GeneralEventManager::TeamTournament());
  EXPECT_EQ(Stored(Key), "");
}

// Some servers go on listing it.
TEST_F(TeamTournamentTest, WhatIsOverIsNotAnnouncedAgain) {
  Clock.Advance(0.5);  // the server leaves out parts of seconds
  TeamTournamentEventManager& event = Begin("", 0);
  event.UpdateFromBackend(Reply(StatusOver, 77, 1));
  EXPECT_TRUE(event.ShouldShowDisplayButton());
  EXPECT_FALSE(event.ShouldShowAnnouncementPopup());
}

TEST_F(TeamTournamentTest, TheServerSaysHowTheTeamStands) {
  TeamTournamentEventManager& event = Begin("12:2:55:0:0");
  event.UpdateFromBackend(Reply(StatusJoined));
  EXPECT_TRUE(event.ShouldShowInfoPopup()) << "another group";
  EXPECT_FALSE(event.ShouldShowAnnouncementPopup());
  EXPECT_EQ(Events.Reminders().at(0).SecondsLeft, 2 * Day) << "the device reminds of its end";
  EXPECT_EQ(event.RewardedMemberCount, 5);
  EXPECT_EQ(Data.User.TeamName(), "Foxes");
  EXPECT_EQ(Stored(Key), "12:2:77:0:0");
  EXPECT_FALSE(event.ShouldUpdateFromBackend());
  Clock.Advance(11);
  EXPECT_TRUE(event.ShouldUpdateFromBackend());

  event.LeaveTeam(true);
  EXPECT_EQ(Stored(Key), "12:0:0:0:1");
  EXPECT_FALSE(event.ShouldShowDisplayButton()) << "out of this one";

  wire::TtStatusResponseMessage without = Reply(StatusJoined);
  without.teamId = 0;
  event.UpdateFromBackend(without);
  EXPECT_EQ(Data.User.TeamId(), 0);
  EXPECT_EQ(Stored(Key), "12:0:0:0:0");
}

TEST_F(TeamTournamentTest, AnAnswerAboutTheLastTeamBringsNobodyBack) {
  ::support::HandGameServer server;
  Data.User.UpdateUserTeam(3, "Foxes", 1);
  TeamTournamentEventManager& event = Begin("12:2:55:0:0");
  server.Reply(wire::MessageTypes::TT_STATUS_MSG, Reply(StatusJoined));
  BackendCaller::Send<TtGetStatusCommand>(12, 55, 3);
  server.Next();
  event.LeaveTeam(true);
  Data.User.UpdateUserTeam(0, "", 0);
  server.Answer();
  EXPECT_EQ(Data.User.TeamId(), 0);
}

TEST_F(TeamTournamentTest, ItWaitsForThePlayersReturn) {
  Data.User.UpdateUserTeam(3, "Foxes", 1);
  Begin("12:3:77:0:0", 1);
  Clock.Advance(1);
  const auto comeBack = [this] {
    Data.Resets.ResetAll();
    EXPECT_TRUE(Rows().empty());
    EXPECT_NE(Stored(TempKey), "");
    Data.User.UserId = 8;
    TeamTournamentEventManager::InsertTempEvents();
    EXPECT_TRUE(Rows().empty()) << "somebody else";
    Data.User.UserId = User;
  };
  comeBack();
  TeamTournamentEventManager::InsertTempEvents();
  EXPECT_EQ(Stored(TempKey), "");
  EXPECT_TRUE(GeneralEventManager::TeamTournament()) << "the levels are still to come";
  WinLevels(21);
  EXPECT_EQ(GeneralEventManager::TeamTournament()->Status(), StatusOver);

  comeBack();
  Store(TempKey, "{ broken");
  TeamTournamentEventManager::InsertTempEvents();
  EXPECT_EQ(Stored(TempKey), "") << "it would fail each time";
}

// The others have played, and the game was away all the time.
TEST_F(TeamTournamentTest, AShareThatNobodyHeardOfIsAskedFor) {
  Data.User.UpdateUserTeam(3, "Foxes", 1);
  ::support::HandGameServer server;
  server.Reply(wire::MessageTypes::GET_EVENTS_MSG,
               wire::GetEventsResponseMessage{.events = {Event(12, GeneralEventManager::TEAM_TOURNAMENT)}});
  BackendCaller::Send<GetEventsCommand>();
  server.Answer();
  EXPECT_EQ(server.Body<wire::TtStatusMessage>().eventId, 12) << "one that is new in this visit";
  Clock.Advance(2 * Day);
  TeamTournamentEventManager* event = GeneralEventManager::TeamTournament();
  ASSERT_TRUE(event);
  EXPECT_FALSE(event->ShouldShowDisplayButton());
  event->UpdateFromBackend(Reply(StatusOver));
  EXPECT_TRUE(event->ShouldShowClaimButton());
  event->UpdateFromBackend(Reply(StatusOpen, 0));
  EXPECT_FALSE(GeneralEventManager::TeamTournament()) << "there is none";
}

// The server has given the share, and the game never heard of it.
TEST_F(TeamTournamentTest, AShareIsNotLostWithTheAnswer) {
  TeamTournamentEventManager& event = Begin("12:3:77:0:0");
  ::support::HandGameServer server;
  for (const bool triesAgain : {true, true, false}) {
    event.ClaimRewards(1, [](bool success) { EXPECT_FALSE(success); });
    server.Next();
    triesAgain ? server.Answer({.End = engine::HttpEnd::ConnectionTimedOut}) : server.Answer();
    event.UpdateFromBackend(Reply(StatusOver, 77, 1));
    EXPECT_EQ(event.ShouldShowClaimButton(), triesAgain) << "but not for ever";
  }
}

// The server may not have heard of the claim: it is told again, and a second phone finds nothing more.
TEST_F(TeamTournamentTest, AShareIsPaidOnceThoughTheServerHung) {
  TeamTournamentEventManager& event = Begin("12:3:77:0:0");
  ::support::HandGameServer server;
  int paid = 0;
  event.ClaimRewards(1, [&](bool success) { paid += success; });
  server.Next();
  server.Answer({.End = engine::HttpEnd::TimedOut, .Sent = true});
  EXPECT_EQ(paid, 1);
  event.UpdateFromBackend(Reply(StatusOver));
  EXPECT_FALSE(event.ShouldShowClaimButton());
  EXPECT_EQ(server.Body<wire::TtClaimMessage>().rank, 1);
}

TEST_F(TeamTournamentTest, PrizesThatSomebodyHasMistypedArentTakenForNone) {
  const struct {
    const char* Text;
    bool IsReadable;
    std::vector<int> Rewards;
  } cases[] = {{"", true, {}},
               {R"({"rewards":[],"userRewardLimit":5})", true, {}},
               {R"({"rewards":[1000,"6OO",400]})", true, {1000, 0, 400}},
               {R"({"rewards":[1000,-600,4e9]})", true, {1000, 0, 0}},
               {R"({"rewards":[1000,600})", false, {}},
               {R"({"rewards":["1000"]})", false, {}},
               {R"({"reward":[1000]})", false, {}},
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

// The icon opens nothing until then.
TEST_F(TeamTournamentTest, WhoWasToldToWaitAsksAgainWithTheNextVisit) {
  const ChampionsLeagueHelper league;
  TeamTournamentEventManager& event = Begin("12:2:77:0:0");
  TessaryDateTime::UpdateServerTimeAndResetEarnedLifeCount(Clock.UtcMilliseconds(), "");
  TessarySceneManager::CurrentScene = Scenes::Map;
  ::support::HandGameServer server;
  for (const bool isThrottled : {false, true}) {
    if (isThrottled) event.ThrottledByBackend();
    CommandManager::SendGameStartCommands();
    EXPECT_EQ(std::ranges::count(server.Asked(), wire::MessageTypes::TT_STATUS_MSG), isThrottled);
    server.Answer();
  }
}

// One word of the server costs no prize, but a tournament that it has forgotten makes room for the next one.
TEST_F(TeamTournamentTest, WhatTheServerHasForgottenEndsADayLater) {
  Data.User.UpdateUserTeam(3, "Foxes", 1);
  Begin("12:3:77:0:0", 1);
  Clock.Advance(1);
  ::support::HandGameServer server;
  const auto hear = [&](const wire::TtStatusResponseMessage& reply) {
    server.Reply(wire::MessageTypes::TT_STATUS_MSG, reply);
    BackendCaller::Send<TtGetStatusCommand>(12, 77, 3);
    server.Answer();
    return GeneralEventManager::TeamTournament();
  };
  EXPECT_TRUE(hear(Reply(StatusError))->IsUnknown());
  Clock.Advance(Day);
  EXPECT_FALSE(hear(Reply(StatusOver))->IsUnknown());
  EXPECT_TRUE(hear(Reply(StatusError)));
  Clock.Advance(Day - 1);
  EXPECT_TRUE(hear(Reply(StatusError)));
  Clock.Advance(1);
  EXPECT_FALSE(hear(Reply(StatusError)));
  EXPECT_TRUE(Rows().empty());

  // It refuses to speak of what it has cleared away, whether the player was in it or may have been.
  server.Refuse(wire::MessageTypes::TT_STATUS_MSG, wire::ResultCodes::RESULT_FAIL_GENERIC);
  for (const char* state : {"12:3:77:0:0", "12:1:0:0:0"}) {
    SCOPED_TRACE(state);
    Begin(state, 1);
    Clock.Advance(1);
    EXPECT_TRUE(hear({}));
    Clock.Advance(Day);
    EXPECT_FALSE(hear({}));
  }
}

TEST_F(TeamTournamentTest, ANewerOneWaitsForTheClaim) {
  TeamTournamentEventManager& event = Begin("12:3:77:0:0");
  Begin("", 2 * Day, 13);
  EXPECT_EQ(event.EventId(), 12);
  event.UpdateFromBackend(Reply(StatusOver, 77, 1));
  Events.ProcessEligibleEvents(GeneralEventManager::TEAM_TOURNAMENT);
  EXPECT_EQ(GeneralEventManager::TeamTournament()->EventId(), 13);
  EXPECT_EQ(Stored(Key), "13:0:0:0:0");
}

// Who comes back after a week finds the one that runs, also when the last one has left nothing.
TEST_F(TeamTournamentTest, ANewerOneComesAsSoonAsNothingIsLeftOfTheLastOne) {
  using enum wire::MessageTypes;
  Data.User.UpdateUserTeam(3, "Foxes", 1);
  Begin("12:1:0:0:0");
  Clock.Advance(7 * Day);
  ::support::HandGameServer server;
  server.Reply(GET_EVENTS_MSG, wire::GetEventsResponseMessage{
                                   .events = {Event(13, GeneralEventManager::TEAM_TOURNAMENT, Day)}});
  server.Reply(TT_STATUS_MSG, Reply(StatusOpen, 0));
  CommandList commands;
  AddEventCommands(commands);
  BackendCaller::Send(std::move(commands));
  server.Next();
  server.Answer();
  ASSERT_TRUE(GeneralEventManager::TeamTournament());
  EXPECT_EQ(GeneralEventManager::TeamTournament()->EventId(), 13);
}

}  // namespace
}  // namespace game
