// Tests how GeneralEventManager starts, replaces and ends the events that the server announces.
#include <gtest/gtest.h>

#include <limits>

#include "app/game_run.h"
#include "backend/backend_caller.h"
#include "data/keys.h"
#include "engine/format.h"
#include "events/event_commands.h"
#include "events/event_state.h"
#include "events/notifications.h"
#include "events/team_chest_commands.h"
#include "events/team_tournament_commands.h"
#include "league/st_commands.h"
#include "shell/constants.h"
#include "support/event_fixture.h"
#include "support/expect_failures.h"
#include "support/fake_game_server.h"
#include "support/full_disk.h"
#include "support/temporary_folder.h"

namespace game {
namespace {

using enum wire::MessageTypes;

constexpr int EventType = 5;  // no other event has this type

// An event that can't be reset while `IsUnclaimed` is set, as if its prize hadn't been claimed.
struct WaitingEvent : AbstractEventManager {
  static inline bool IsUnclaimed;
  static inline int Live;
  WaitingEvent() { ++Live; }
  ~WaitingEvent() override { --Live; }
  void ProcessData(const EventEntity& event) override { _event = event; }
  void Reset() override {}
  bool TryReset() override { return !IsUnclaimed; }
};
const RegisterEventManager<WaitingEvent> registered{EventType, "WaitingEvent"};

struct GeneralEventManagerTest : testing::Test, support::EventFixture {
  GeneralEventManagerTest() { WaitingEvent::IsUnclaimed = false; }
  AbstractEventManager* Find() { return Events.Find(EventType); }
  // Returns whether the event is active. An active event with an unclaimed prize can't be reset.
  bool IsActive(int64_t id) {
    WaitingEvent::IsUnclaimed = true;
    const bool runs = !Events.TryResetEvent(EventType, id);
    WaitingEvent::IsUnclaimed = false;
    return runs;
  }
};

TEST_F(GeneralEventManagerTest, EventsEndWhenTheServerStopsListingThem) {
  Announce({Event(5, EventType), Event(15, 2)});
  Announce({Event(15, 2)});
  EXPECT_EQ(StoredEventIds(), std::vector<int64_t>{15}) << "the ids 5 and 15 must not be confused";
  EXPECT_FALSE(IsActive(5));

  Announce({Event(6, EventType)});
  WaitingEvent::IsUnclaimed = true;
  Announce({});
  EXPECT_EQ(StoredEventIds(), std::vector<int64_t>{6}) << "its prize can still be claimed";
  WaitingEvent::IsUnclaimed = false;
  Announce({});
  EXPECT_TRUE(StoredEventIds().empty());
}

TEST_F(GeneralEventManagerTest, TheFirstEventOfAKindStaysActiveUntilItIsOver) {
  Announce({Event(6, EventType)});
  for (int visit = 0; visit < 2; ++visit) {
    Announce({Event(5, EventType, 3000), Event(6, EventType)});
    EXPECT_TRUE(IsActive(6));
    EXPECT_EQ(StoredEventIds(), (std::vector<int64_t>{5, 6}));
  }
  Clock.Advance(1000);
  Announce({Event(5, EventType, 2000), Event(6, EventType, 0)});
  EXPECT_TRUE(IsActive(5));
  Announce({Event(7, EventType)});
  EXPECT_TRUE(IsActive(7)) << "an event that isn't listed any more must end";
}

TEST_F(GeneralEventManagerTest, OnlyChangedEventsAreStoredAgain) {
  const auto end = [this] {
    return Data.Database.ExecuteQuery("select endTime from Events")[0][0].AsInt64();
  };
  wire::EventData event = Event(5, EventType, 1000);
  Announce({event});
  const int64_t first = end();
  event.duration += 5;
  Announce({event});
  EXPECT_EQ(end(), first) << "a few seconds are due to the network";
  event.duration += 1;
  Announce({event});
  EXPECT_EQ(end(), first + 6);
  event.duration = std::numeric_limits<int64_t>::max();
  Announce({event});
  const int64_t never = end();
  Clock.Advance(100);
  Announce({event});
  EXPECT_EQ(end(), never) << "an event without an end must not change";
  EXPECT_LT(Find()->Duration(), std::numeric_limits<int>::max())
      << "the duration must fit into an int for icons and reminders";
}

TEST_F(GeneralEventManagerTest, EventsRunOnlyForEligiblePlayers) {
  // Bits of an event's filter. Players need one of each pair. The tests run as on Android.
  constexpr int neverPaid = 1, hasPaid = 2, onIOS = 4, onAndroid = 8;
  WinLevels(29);  // the player's next level is 30
  const auto isFor = [](auto change) {
    wire::EventData event = Event(5, EventType);
    change(event);
    return EventDataHelper::IsEligible(event);
  };
  const auto byFilter = [&](int filter) { return isFor([=](auto& event) { event.filter = filter; }); };
  // For levels and versions, a maximum of 0 means that there is none.
  const auto byLevel = [&](int min, int max, int type = EventType) {
    return isFor([=](auto& event) { event.minLevel = min, event.maxLevel = max, event.type = type; });
  };
  const auto byClient = [&](int min, int max) {
    return isFor([=](auto& event) { event.minClientVersion = min, event.maxClientVersion = max; });
  };
  EXPECT_FALSE(byFilter(onAndroid));
  EXPECT_TRUE(byFilter(onAndroid | neverPaid));
  EXPECT_FALSE(byFilter(onAndroid | hasPaid));
  EXPECT_FALSE(byFilter(onIOS | neverPaid | hasPaid));
  EXPECT_TRUE(byLevel(30, 0));
  EXPECT_TRUE(byLevel(0, 30));
  EXPECT_FALSE(byLevel(31, 0));
  EXPECT_FALSE(byLevel(0, 29));
  EXPECT_TRUE(byLevel(31, 0, GeneralEventManager::STAR_TOURNAMENT));
  const int client = *engine::ToNumber<int>(Constants::ClientVersion);
  EXPECT_TRUE(byClient(client, client));
  EXPECT_FALSE(byClient(client + 1, 0));
  EXPECT_FALSE(byClient(0, client - 1));
  Data.User.IsPaidUser = true;
  EXPECT_TRUE(byFilter(onAndroid | hasPaid));
}

TEST_F(GeneralEventManagerTest, EligibilityIsOnlyCheckedAgainForANewVersion) {
  wire::EventData event = Event(5, EventType);
  event.filter = 0;  // for nobody
  Announce({event});
  event.filter = AllPlayers;
  Announce({event});
  EXPECT_FALSE(IsActive(5));
  ++event.version;
  Announce({event});
  EXPECT_TRUE(IsActive(5));
}

TEST_F(GeneralEventManagerTest, PlayersKeepAnEventAfterLeavingItsRangeOfLevels) {
  wire::EventData event = Event(5, EventType);
  event.maxLevel = 30;
  WinLevels(29);
  Announce({event});
  WinLevels(30);
  Clock.SetUtcSeconds(Clock.UtcSeconds() - 10);
  Announce({event});
  EXPECT_TRUE(IsActive(5)) << "a corrected clock must not end the event";
  ++event.version;
  Announce({event});
  EXPECT_FALSE(IsActive(5));
}

TEST_F(GeneralEventManagerTest, EventsEndIfTheClockIsTurnedBack) {
  constexpr int64_t tolerance = 120;  // seconds
  Announce({Event(5, EventType)});
  Events.SaveDuration();
  const int64_t now = Clock.UtcSeconds();
  Clock.SetUtcSeconds(now - tolerance + 1);
  Events.CheckDuration();
  EXPECT_TRUE(IsActive(5));
  Clock.SetUtcSeconds(now - tolerance);
  Events.CheckDuration();
  EXPECT_FALSE(IsActive(5));
  Events.Init();
  EXPECT_FALSE(IsActive(5)) << "the event must not restart with the game";
  wire::EventData event = Event(5, EventType);
  Announce({event});
  EXPECT_FALSE(IsActive(5)) << "the event must not restart while it is still listed";
  ++event.version;
  Announce({event});
  EXPECT_TRUE(IsActive(5)) << "a new version counts as a new event";
}

TEST_F(GeneralEventManagerTest, WaitingEndsAfterADayEvenIfTheClockWasAhead) {
  constexpr int day = 86400;
  Clock.Advance(40 * day);
  EXPECT_FALSE(StartOrCheckDayTimeout("Something"));
  Clock.Advance(-40 * day);
  EXPECT_FALSE(StartOrCheckDayTimeout("Something"));
  Clock.Advance(day);
  EXPECT_TRUE(StartOrCheckDayTimeout("Something"));
}

TEST_F(GeneralEventManagerTest, EventsEndWhenThePlayerSwitchesAccounts) {
  Announce({Event(5, EventType)});
  Data.Resets.ResetAll();
  EXPECT_FALSE(IsActive(5));
  EXPECT_TRUE(StoredEventIds().empty());
  EXPECT_FALSE(Data.Once.KeyExists(KeyEventDuration));
}

// The server may still list an event that has ended.
TEST_F(GeneralEventManagerTest, AnEndedEventDoesntBlockTheNextOne) {
  WinLevels(30);
  Clock.Advance(0.5);  // the server omits fractions of seconds
  for (const int type : {GeneralEventManager::CROWN_RUSH, GeneralEventManager::TEAM_CHEST,
                         GeneralEventManager::STAR_TOURNAMENT}) {
    SCOPED_TRACE(type);
    for (int visit = 0; visit < 2; ++visit) {
      Announce({Event(10 * type, type, 0), Event(10 * type + 1, type, 100'000)});
      Clock.Advance(30);
      const auto* running = GeneralEventManager::Running<AbstractEventManager>(type);
      ASSERT_TRUE(running);
      EXPECT_EQ(running->EventId(), 10 * type + 1);
    }
  }
}

TEST(EventsOnAFullDisk, RefusedRequestsStillCallTheirCallbacks) {
  constexpr int64_t team = 101, group = 77;
  ::support::ExpectFailures();
  ::support::FullDisk disk;
  const ::support::TemporaryFolder folder;
  const engine::DiskFiles files(folder.Path());
  engine::FakeClock clock;
  engine::Loop loop;
  GameRun run;
  run.Data->User.UserId = 7;
  run.Data->User.UpdateUserTeam(team, "Bears", 2);
  run.Data->Levels.SetLevelNo(100);
  using Type = GeneralEventManager;  // each event has its type as its id
  run.Data->SimpleProperties.UpdateOrCreateValueByKey(
      UserKey(KeyStarTournament),
      support::StarTournamentState({.EventId = Type::STAR_TOURNAMENT,
                                    .Status = TournamentEventManager::StatusJoined,
                                    .GroupId = group,
                                    .Rank = 1}));
  std::vector<wire::EventData> events;
  for (const int type : {Type::TEAM_CHEST, Type::STAR_TOURNAMENT, Type::TEAM_TOURNAMENT})
    events.push_back(support::EventFixture::Event(type, type));
  EventDataHelper::Instance()->UpdateEventsFromBackend(events);
  clock.Advance(1000);
  EXPECT_TRUE(GeneralEventManager::TeamChest()) << "other members may have filled the chest";

  ::support::FakeGameServer server;
  for (const auto type : {TC_STATUS_MSG, TT_STATUS_MSG, ST_STATUS_MSG})
    server.Refuse(type, wire::ResultCodes::RESULT_FAIL_GENERIC);
  std::string calls;
  BackendCaller::Send<TcGetStatusCommand>(team, Type::TEAM_CHEST, [&] { calls += "chest "; });
  BackendCaller::Send<StGetStatusCommand>(group, false, [&](bool) { calls += "stars "; });
  BackendCaller::Send<TtGetStatusCommand>(Type::TEAM_TOURNAMENT, 0, team, [&](bool) { calls += "teams "; });
  server.Next();
  disk.IsFull = true;
  while (!server.Next().messages.empty()) server.Respond();
  EXPECT_EQ(calls, "chest stars teams ");
}

// The server may stop listing the event before it can be stored. Without a row, it would never end.
TEST(EventsOnAFullDisk, AnEventThatCouldntBeStoredDoesntStart) {
  ::support::FullDisk disk;
  const ::support::TemporaryFolder folder;
  const engine::MemoryFiles files;
  const engine::FakeClock clock;
  const PlayerData data(folder.Path() / "game.db");
  const GeneralEventManager events;
  disk.IsFull = true;
  EXPECT_THROW(
      EventDataHelper::Instance()->UpdateEventsFromBackend({support::EventFixture::Event(5, EventType)}),
      SqliteException);
  EXPECT_FALSE(events.Find(EventType));
}

// After a switch to another account, the levels won in that account arrive a little later. An event that was
// found unsuitable for the player is only checked again if its version changes, so the first check has to
// wait for the levels.
TEST_F(GeneralEventManagerTest, EligibilityIsntCheckedBeforeTheLevelsHaveArrived) {
  wire::EventData event = Event(12, EventType);
  event.minLevel = 10;
  ::support::FakeGameServer server;
  server.Reply(GET_EVENTS_MSG, wire::GetEventsResponseMessage{.events = {event}});
  Data.User.MarkProgressMissing();
  for (const bool hasArrived : {false, true}) {
    if (hasArrived) WinLevels(10);
    if (hasArrived) Data.User.MarkProgressReceived();
    BackendCaller::Send<GetEventsCommand>();
    server.Respond();
    EXPECT_EQ(Find() != nullptr, hasArrived);
  }
}

}  // namespace
}  // namespace game
