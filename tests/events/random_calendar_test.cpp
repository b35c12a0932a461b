// Two players take part in events while the calendar changes at random: events overlap, replace each other,
// and end early or late, and the device's clock is changed.
#include <gtest/gtest.h>

#include <cstdlib>
#include <random>
#include <set>

#include "backend/backend_caller.h"
#include "events/crown_rush_event_manager.h"
#include "events/event_commands.h"
#include "events/team_chest_event_manager.h"
#include "events/team_tournament_event_manager.h"
#include "league/star_tournament_event_manager.h"
#include "support/event_fixture.h"
#include "support/fake_game_server.h"

namespace game {
namespace {

constexpr int64_t Hour = 3600, Day = 24 * Hour;
constexpr int64_t Players[] = {7, 8}, Team = 3;

struct PlannedEvent {
  int64_t Id;
  int Type;
  int64_t End;  // by the server's clock
  int Version = 0;
  std::set<int64_t> SeenBy, ClaimedBy;  // players who have seen the event, and who have claimed its prize
};

struct RandomCalendar {
  engine::MemoryFiles Files;
  engine::FakeClock Clock{1'772'000'000};
  engine::Loop Loop;
  PlayerData Data;
  std::unique_ptr<GeneralEventManager> Events = std::make_unique<GeneralEventManager>();
  ::support::FakeGameServer Server;
  std::mt19937 Random;
  std::vector<PlannedEvent> Calendar;
  int64_t ServerAhead = 0;  // seconds by which the server's clock is ahead of the device's
  std::map<std::pair<int64_t, int64_t>, int> AnnouncementCounts;
  std::pair<int64_t, int> Crowns;
  std::set<int64_t> SeenChests;

  explicit RandomCalendar(unsigned seed) : Random(seed) { SignIn(Players[0]); }
  int RandomBelow(int end) { return int(Random() % unsigned(end)); }
  int64_t Now() const { return Clock.UtcSeconds() + ServerAhead; }

  void SignIn(int64_t user) {
    Data.User.UserId = user;
    Data.Levels.SaveOrUpdateLevel(40, 1000, 3);
    Data.User.UpdateUserTeam(Team, "Foxes", 1);
    Data.FastProperties.SetIsInSocialTeam(true);
    Crowns = {};
    SeenChests.clear();
  }

  void ChangeAccount(int64_t user) {
    for (PlannedEvent& event : Calendar)  // the reset deletes events that aren't active yet
      if (!Events->Find(event.Type, event.Id) && !event.ClaimedBy.contains(Data.User.UserId))
        event.SeenBy.erase(Data.User.UserId);
    Data.Resets.ResetAll();
    SignIn(user);
  }

  // --- The server ---

  PlannedEvent* Find(int type, int64_t id) {
    for (PlannedEvent& event : Calendar)
      if (event.Type == type && event.Id == id) return &event;
    return nullptr;
  }
  bool ClaimPrize(int type, int64_t id) {
    PlannedEvent* event = Find(type, id);
    return event && event->End <= Now() && event->ClaimedBy.insert(Data.User.UserId).second;
  }
  wire::GetEventsResponseMessage ListEvents() {
    wire::GetEventsResponseMessage reply;
    for (PlannedEvent& event : Calendar)
      if (event.End > Now()) {
        if (event.Type == GeneralEventManager::TEAM_TOURNAMENT) event.SeenBy.insert(Data.User.UserId);
        reply.events.push_back(support::EventFixture::Event(event.Id, event.Type, event.End - Now()));
        reply.events.back().version = event.Version;
      }
    return reply;
  }
  // Returns the state of the star tournament with this group, or of the first running one if there is none.
  wire::StStatusResponseMessage StarStatus(int64_t group) {
    using enum TournamentEventManager::State;
    PlannedEvent* event = Find(GeneralEventManager::STAR_TOURNAMENT, group);
    for (PlannedEvent& other : Calendar)
      if (!event && other.Type == GeneralEventManager::STAR_TOURNAMENT && other.End > Now()) event = &other;
    if (!event) return {};
    return {.status = event->ClaimedBy.contains(Data.User.UserId) ? StatusOver : StatusJoined,
            .groupId = event->Id,
            .rank = 1,
            .members = {{.userId = Data.User.UserId}}};
  }
  wire::TtStatusResponseMessage TeamStatus(int64_t id) {
    using enum TournamentEventManager::State;
    const PlannedEvent* event = Find(GeneralEventManager::TEAM_TOURNAMENT, id);
    if (!event) return {};
    wire::TtStatusResponseMessage reply{
        .status = event->End > Now() ? StatusJoined : StatusOver, .groupId = id, .teamId = Team};
    reply.claimed = event->ClaimedBy.contains(Data.User.UserId);
    reply.teams = {{.teamId = Team, .teamName = "Foxes", .starCount = 10}};
    reply.members = {{.id = Data.User.UserId, .nick = "Zoe", .progress = 4}};
    return reply;
  }
  // Returns the state of a team chest. In this simulation, the chest becomes full when the event ends.
  wire::TcStatusResponseMessage ChestStatus(int64_t id) {
    const PlannedEvent* event = Find(GeneralEventManager::TEAM_CHEST, id);
    if (!event) return {.eventId = id};
    using Chest = TeamChestEventManager;
    constexpr int target = 9;  // stars
    const bool isFull = event->End <= Now(), isClaimed = event->ClaimedBy.contains(Data.User.UserId);
    wire::TcStatusResponseMessage reply{.status = isFull ? Chest::ChestStatusSucceed : Chest::ChestStatusOpen,
                                        .eventId = id,
                                        .progress = isFull ? target : 0,
                                        .target = target};
    if (isClaimed) reply.status = Chest::ChestStatusClaimed;
    reply.teamInfo.emplace().id = Team;
    reply.chestMembers = {{.id = Data.User.UserId}};
    return reply;
  }
  void Respond() {
    using enum wire::MessageTypes;
    while (!Server.Next().messages.empty()) {
      const auto commands = Server.Next().messages;
      for (size_t i = 0; i < commands.size(); ++i) {
        const auto type = commands[i].type;
        if (type == GET_EVENTS_MSG) Server.Reply(type, ListEvents());
        if (type == ST_STATUS_MSG)
          Server.Reply(type, StarStatus(Server.Body<wire::StStatusMessage>(i).groupId));
        if (type == TT_STATUS_MSG)
          Server.Reply(type, TeamStatus(Server.Body<wire::TtStatusMessage>(i).eventId));
        if (type == TC_STATUS_MSG)
          Server.Reply(type, ChestStatus(Server.Body<wire::TcStatusMessage>(i).eventId));
        if (type == TC_CLAIM_MSG)
          ClaimPrize(GeneralEventManager::TEAM_CHEST, Server.Body<wire::TcClaimMessage>(i).eventId);
        if (type == ST_CLAIM_MSG)
          Server.Reply(type, wire::StClaimResponseMessage{
                                 .success = ClaimPrize(GeneralEventManager::STAR_TOURNAMENT,
                                                       Server.Body<wire::StClaimMessage>(i).groupId)});
        if (type == TT_CLAIM_MSG)
          Server.Reply(type, wire::TtClaimResponseMessage{
                                 .success = ClaimPrize(GeneralEventManager::TEAM_TOURNAMENT,
                                                       Server.Body<wire::TtClaimMessage>(i).eventId)});
      }
      Server.Respond();
    }
  }

  // --- The player ---

  void SeeAnnouncement(int type, TournamentEventManager* event) {
    if (!event) return;
    if (PlannedEvent* planned = Find(type, event->EventId())) planned->SeenBy.insert(Data.User.UserId);
    if (!event->ShouldShowAnnouncementPopup()) return;
    event->AnnouncementPopupAnimationPlayed();
    EXPECT_EQ(++AnnouncementCounts[std::pair(Data.User.UserId, event->EventId())], 1)
        << "announced again: " << event->EventId();
  }
  // Opens the current chest if it is full. Then checks `SeenChests`: the player must have opened each of
  // these chests whose event has ended.
  void OpenChest() {
    auto* chest = GeneralEventManager::TeamChest();
    if (chest) SeenChests.insert(chest->EventId());
    if (chest && chest->TeamChestDisplayState() == TeamChestEventManager::DisplayStatusSucceed)
      chest->ClaimRewards({});
    Respond();
    for (const int64_t seen : SeenChests) {
      const PlannedEvent* event = Find(GeneralEventManager::TEAM_CHEST, seen);
      EXPECT_TRUE(!event || event->End > Now() || event->ClaimedBy.contains(Data.User.UserId))
          << "chest " << seen;
    }
  }
  void Visit() {
    CommandList commands;
    AddEventCommands(commands);
    BackendCaller::Send(std::move(commands));
    Respond();
    auto* stars = GeneralEventManager::StarTournament();
    auto* teams = GeneralEventManager::TeamTournament();
    SeeAnnouncement(GeneralEventManager::STAR_TOURNAMENT, stars);
    SeeAnnouncement(GeneralEventManager::TEAM_TOURNAMENT, teams);
    if (stars && stars->ShouldShowClaimButton()) stars->ClaimRewards([](bool) {});
    if (teams && teams->ShouldShowClaimButton()) teams->ClaimRewards(1, [](bool) {});
    Respond();
    OpenChest();
    auto* rush = GeneralEventManager::CrownRush();
    const PlannedEvent* known = Find(GeneralEventManager::CROWN_RUSH, Crowns.first);
    if (known && known->End > Now()) {
      EXPECT_TRUE(rush && rush->EventId() == Crowns.first) << "another rush has replaced it too early";
      if (rush) EXPECT_EQ(rush->CrownStage(), Crowns.second);
    }
    if (!rush) return;
    rush->LevelStarted();
    rush->LevelWin();
    Crowns = {rush->EventId(), rush->CrownStage()};
  }

  // --- Random steps ---

  void ChangeCalendar(int64_t id) {
    constexpr int kinds[] = {GeneralEventManager::CROWN_RUSH, GeneralEventManager::TEAM_CHEST,
                             GeneralEventManager::STAR_TOURNAMENT, GeneralEventManager::TEAM_TOURNAMENT};
    const int dice = RandomBelow(6);
    if (dice < 3 || Calendar.empty()) {
      const int kind = kinds[RandomBelow(4)];
      for (PlannedEvent& event : Calendar)  // a request can't choose between two star tournaments
        if (event.Type == kind && kind == GeneralEventManager::STAR_TOURNAMENT)
          event.End = std::min(event.End, Now());
      return Calendar.push_back({id, kind, Now() + Hour + RandomBelow(4 * Day)});
    }
    PlannedEvent& event = Calendar[size_t(RandomBelow(int(Calendar.size())))];
    if (event.End <= Now()) return;
    if (dice == 3) event.End = Now();
    if (dice == 4) event.End = std::max(Now(), event.End + RandomBelow(2 * Day) - Day);
    ++event.Version;
  }
  void RestartGame() {
    Events.reset();
    Events = std::make_unique<GeneralEventManager>();
    Events->Init();
  }
  // Sets the device's clock to a wrong time, up to two days ahead or one behind. The server's clock stays
  // right.
  void ChangeClock() {
    Events->SaveDuration();
    const int64_t clockChange = ServerAhead + RandomBelow(3 * Day) - Day;
    Clock.SetUtcSeconds(Clock.UtcSeconds() + clockChange);
    ServerAhead -= clockChange;
    AnnouncementCounts.clear();
    Crowns = {};
    Events->CheckDuration();
    for (PlannedEvent& event : Calendar) ++event.Version;  // otherwise closed events would stay closed
  }
  // `id`: id of the event that may be added to the calendar.
  void TakeRandomStep(int64_t id) {
    const int dice = RandomBelow(12);
    if (dice < 4) return ChangeCalendar(id);
    if (dice == 4) return RestartGame();
    if (dice == 5) return ChangeAccount(Data.User.UserId == Players[0] ? Players[1] : Players[0]);
    if (dice == 6) return ChangeClock();
    Clock.Advance(RandomBelow(RandomBelow(3) ? 6 * Hour : 2 * Day));
  }
};

TEST(RandomCalendarTest, NoPrizeIsLostAndNothingIsAnnouncedTwice) {
  const unsigned seeds = std::getenv("BRISKLET_LONG") ? 200 : 5;
  for (unsigned seed = 1; seed <= seeds && !HasFailure(); ++seed) {
    SCOPED_TRACE("seed " + std::to_string(seed));
    RandomCalendar calendar(seed);
    constexpr int steps = 200;
    for (int step = 0; step < steps; ++step) {
      calendar.TakeRandomStep(100 + (step * 37) % steps);  // unique ids in no particular order
      if (calendar.RandomBelow(3)) calendar.Visit();
    }
    // Both players return often enough to claim all prizes.
    for (int visit = 0; visit < 4; ++visit) {
      calendar.ChangeAccount(Players[visit % 2]);
      for (int day = 0; day < 8; ++day) calendar.Clock.Advance(Day), calendar.Visit();
    }
    for (const PlannedEvent& event : calendar.Calendar)
      if (event.Type == GeneralEventManager::STAR_TOURNAMENT ||
          event.Type == GeneralEventManager::TEAM_TOURNAMENT) {
        EXPECT_EQ(event.ClaimedBy, event.SeenBy) << "event " << event.Id;
      }
  }
}

}  // namespace
}  // namespace game
