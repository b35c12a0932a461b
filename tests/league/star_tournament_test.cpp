// The player's state in the star tournament, from the announcement to the prize.
#include <gtest/gtest.h>

#include "backend/backend_caller.h"
#include "data/transaction.h"
#include "league/st_commands.h"
#include "league/star_tournament_event_manager.h"
#include "support/event_fixture.h"
#include "support/expect_failures.h"
#include "support/fake_game_server.h"

namespace game {
namespace {

using enum TournamentEventManager::State;

constexpr int Type = GeneralEventManager::STAR_TOURNAMENT;
constexpr int64_t Id = 812, NextId = 815;  // two tournaments
constexpr int64_t Group = 903, NextGroup = 77;
constexpr int Duration = 20'000, Day = 86'400;  // seconds

struct StarTournamentTest : testing::Test, support::EventFixture {
  static constexpr const char* State = "StarTournament7";  // stored as "tournament:status:group:rank"
  void Begin(int64_t id, int64_t duration = Duration) { Announce({Event(id, Type, duration)}); }
  // Lets the player join a tournament, which then ends.
  void JoinAndEnd() {
    Begin(Id, 1);
    ReceiveStatus(StatusJoined);
    Clock.Advance(1);
  }
  StarTournamentEventManager& Tournament() { return *GeneralEventManager::StarTournament(); }
  void ReceiveStatus(int status, std::vector<wire::StMemberInfo> members = {{.userId = User}},
                     int64_t group = Group) {
    Tournament().UpdateFromBackend(
        {.status = status, .groupId = group, .rank = 4, .members = std::move(members)});
  }
};

// A new tournament begins. It replaces the stored one, unless the player has joined that one.
TEST_F(StarTournamentTest, StoredStatesAreUsedIfTheyAreStillValid) {
  struct Case {
    const char *What, *Stored;
    int Status;
    bool IsAnnounced;
    const char* After;
  };
  for (const auto& [what, stored, status, isAnnounced, after] :
       {Case{"joined an older one", "812:2:903:4", 2, false, "812:2:903:4"},
        {"not joined an older one", "812:1:903:4", 0, true, "815:0:0:0"},
        {"the same one", "815:1:903:4", 1, false, "815:1:903:4"},
        {"a damaged state", "815:2:903", 0, false, "815:0:0:0"}}) {
    SCOPED_TRACE(what);
    Store(State, stored);
    Begin(NextId);
    EXPECT_EQ(Tournament().Status(), status);
    EXPECT_EQ(Tournament().ShouldShowAnnouncementPopup(), isAnnounced);
    EXPECT_EQ(Stored(State), after);
    Events.ResetAndRemoveEvent(Type, NextId);
  }
}

TEST_F(StarTournamentTest, TheTournamentIsntAnnouncedInItsLastHours) {
  constexpr int threeHours = 3 * 60 * 60;
  Begin(Id, threeHours + 1);
  EXPECT_TRUE(Tournament().ShouldShowAnnouncementPopup());
  Clock.Advance(1);
  EXPECT_FALSE(Tournament().ShouldShowAnnouncementPopup());
}

TEST_F(StarTournamentTest, TheTournamentIsAnnouncedOnceEvenAfterARestart) {
  const auto readAgain = [&] {
    Events.ProcessData(EventDataHelper::Instance()->GetAllEligibleEvents().at(0));
  };
  Begin(Id);
  readAgain();
  EXPECT_TRUE(Tournament().ShouldShowAnnouncementPopup());
  Tournament().AnnouncementPopupAnimationPlayed();
  readAgain();
  EXPECT_FALSE(Tournament().ShouldShowAnnouncementPopup());
}

TEST_F(StarTournamentTest, ThePrizeWaitsForThePlayer) {
  Begin(Id);
  ReceiveStatus(StatusJoined);
  EXPECT_TRUE(Tournament().ShouldShowInfoPopup());
  ReceiveStatus(StatusJoined, {});
  EXPECT_EQ(Tournament().Leaderboard.size(), 1u) << "the players sent before must be kept";
  Clock.Advance(Duration);
  ReceiveStatus(StatusJoined, {});
  EXPECT_TRUE(Tournament().ShouldShowClaimButton());
  Clock.SetUtcSeconds(Clock.UtcSeconds() - Duration);
  EXPECT_FALSE(Tournament().ShouldShowClaimButton()) << "the device's clock was ahead";
  Clock.Advance(Duration);
  Begin(NextId);
  EXPECT_EQ(Tournament().EventId(), Id);
  Tournament().ContinueRewards();
  EXPECT_EQ(Stored(State), "812:3:903:4") << "status 3: over";
  EXPECT_FALSE(Tournament().ShouldShowClaimButton());
}

TEST_F(StarTournamentTest, APrizeThatCouldntBeStoredCanBeClaimedLater) {
  ::support::ExpectFailures();
  JoinAndEnd();
  ReceiveStatus(StatusJoined);
  ::support::FakeGameServer server;
  server.Reply(wire::MessageTypes::ST_CLAIM_MSG, wire::StClaimResponseMessage{.success = 1});
  Tournament().ClaimRewards([](bool) {});
  server.Next();
  Data.Database.ExecuteQuery("pragma query_only = 1");
  server.Respond();
  EXPECT_TRUE(Tournament().ShouldShowClaimButton());
  Data.Database.ExecuteQuery("pragma query_only = 0");
  Tournament().ClaimRewards([](bool) {});
  server.Respond();
  EXPECT_TRUE(Tournament().IsClaimed());
}

// The disk was full since the player joined, so the stored state is older. It is restored after a rollback.
TEST_F(StarTournamentTest, TheTournamentStaysWhileItsClaimIsPending) {
  Begin(Id, 1);
  Data.Database.ExecuteQuery("pragma query_only = 1");
  EXPECT_THROW(ReceiveStatus(StatusJoined), SqliteException);
  Data.Database.ExecuteQuery("pragma query_only = 0");
  Clock.Advance(1);
  ::support::FakeGameServer server;
  Tournament().ClaimRewards([](bool) {});
  Data.Database.CacheInvalidated();
  ASSERT_TRUE(GeneralEventManager::StarTournament());
  EXPECT_TRUE(Tournament().IsWaitingForClaim());
}

TEST_F(StarTournamentTest, AReplacedTournamentEndsAndPaysItsPrizeFirst) {
  Begin(Id);
  ReceiveStatus(StatusJoined);
  Begin(NextId);
  EXPECT_EQ(Tournament().EventId(), Id);
  EXPECT_EQ(Tournament().Duration(), 0);
  ReceiveStatus(StatusJoined);
  EXPECT_TRUE(Tournament().ShouldShowClaimButton());
  Tournament().ContinueRewards();
  Begin(NextId);
  EXPECT_EQ(Tournament().EventId(), NextId);
}

TEST_F(StarTournamentTest, AnotherGroupMeansAnotherTournament) {
  Begin(Id);
  ReceiveStatus(StatusJoined);
  Tournament().InfoPopupAnimationPlayed();
  ReceiveStatus(StatusJoined, {{.userId = User}}, NextGroup);
  EXPECT_TRUE(Tournament().ShouldShowInfoPopup());
  ReceiveStatus(StatusOpen, {}, NextGroup + 1);
  EXPECT_TRUE(Tournament().Leaderboard.empty());
}

TEST_F(StarTournamentTest, ALateResponseAboutTheLastTournamentIsIgnored) {
  JoinAndEnd();
  ::support::FakeGameServer server;
  server.Reply(wire::MessageTypes::ST_STATUS_MSG,
               wire::StStatusResponseMessage{.status = StatusOver, .groupId = Group, .rank = 2});
  BackendCaller::Send<StGetStatusCommand>(Group, false);
  server.Next();
  Tournament().ContinueRewards();
  Begin(NextId);
  server.Respond();
  EXPECT_EQ(Tournament().EventId(), NextId);
  EXPECT_EQ(Tournament().Status(), StatusError) << "nothing is known about the new tournament yet";
}

// If the server no longer knows the ended tournament, it may respond with a later one. If that response were
// accepted, the player would get the later tournament's prize now, and again when it ends.
TEST_F(StarTournamentTest, TheGroupOfALaterTournamentPaysNoPrize) {
  JoinAndEnd();
  ::support::FakeGameServer server;
  server.Reply(wire::MessageTypes::ST_STATUS_MSG,
               wire::StStatusResponseMessage{.status = StatusJoined, .groupId = NextGroup, .rank = 1});
  for (int i = 0; i < 2; ++i) {
    BackendCaller::Send<StGetStatusCommand>(Group, false);
    server.Respond();
    ASSERT_TRUE(GeneralEventManager::StarTournament());
    EXPECT_EQ(Tournament().GroupId(), Group);
    EXPECT_FALSE(Tournament().ShouldShowClaimButton());
  }
  EXPECT_TRUE(Tournament().IsUnknownToBackend()) << "after a day, the next tournament replaces it";
}

TEST_F(StarTournamentTest, ATournamentRefusedByTheServerIsRemovedAfterADay) {
  JoinAndEnd();
  ::support::FakeGameServer server;
  server.Refuse(wire::MessageTypes::ST_STATUS_MSG, wire::ResultCodes::RESULT_FAIL_GENERIC);
  for (const bool stays : {true, false}) {
    BackendCaller::Send<StGetStatusCommand>(Group, false);
    server.Respond();
    EXPECT_EQ(GeneralEventManager::StarTournament() != nullptr, stays);
    Clock.Advance(Day);
  }
}

TEST_F(StarTournamentTest, APlayerWithoutAGroupHasntJoinedWhateverTheServerSays) {
  Begin(Id, 1);
  constexpr int unknownStatus = 300'000'000, noGroup = 0;
  ReceiveStatus(unknownStatus, {}, noGroup);
  Clock.Advance(1);
  EXPECT_FALSE(GeneralEventManager::StarTournament()) << "it would claim the prize of the next tournament";
}

// A single typo in the list of prizes must not cost every player their prize.
TEST_F(StarTournamentTest, NothingCanBeClaimedUntilThePrizesAreValid) {
  ::support::FakeGameServer server;
  server.Reply(wire::MessageTypes::ST_STATUS_MSG,
               wire::StStatusResponseMessage{.status = StatusJoined, .groupId = Group, .rank = 4});
  wire::EventData event = Event(Id, Type, 1, R"({"rewards":[{"id":1,"amount":500,"rank":4}})");
  Announce({event});
  ReceiveStatus(StatusJoined);
  Clock.Advance(1);
  event.duration = 0;
  for (const bool isCorrected : {false, true}) {
    if (isCorrected)
      event.data = R"({"rewards":[{"id":1,"amount":"5OO","rank":1},{"id":1,"amount":500,"rank":4}]})";
    ++event.version;
    Announce({event});
    BackendCaller::Send<StGetStatusCommand>(Group, false);
    server.Respond();
    EXPECT_EQ(Tournament().ShouldShowClaimButton(), isCorrected);
    EXPECT_EQ(Tournament().IsUnknownToBackend(), !isCorrected)
        << "after a day, the next tournament replaces it";
  }
  EXPECT_EQ(Tournament().GetRewards().ForRank(4).Amount, 500) << "an invalid row must not affect the others";
}

TEST_F(StarTournamentTest, TheTournamentReturnsWithItsPlayer) {
  Begin(Id);
  ReceiveStatus(StatusJoined);
  Data.Resets.ResetAll();
  EXPECT_FALSE(GeneralEventManager::StarTournament());
  StarTournamentEventManager::InsertTempEvents();
  EXPECT_FALSE(GeneralEventManager::StarTournament()) << "this is another player";
  Data.User.UserId = User;
  StarTournamentEventManager::InsertTempEvents();
  EXPECT_EQ(Tournament().Status(), StatusJoined);
}

TEST_F(StarTournamentTest, TheTournamentReturnsLaterIfTheDiskIsFull) {
  Begin(Id);
  ReceiveStatus(StatusJoined);
  Data.Resets.ResetAll();
  const auto returnToAccount = [this] {
    Data.User.UserId = User;
    StarTournamentEventManager::InsertTempEvents();
  };
  Data.Database.ExecuteUpdate(
      "create trigger full before insert on Events begin select raise(rollback, 'disk is full'); end");
  EXPECT_THROW(returnToAccount(), SqliteException);
  Data.Database.ExecuteUpdate("drop trigger full");
  returnToAccount();
  EXPECT_EQ(Tournament().Status(), StatusJoined);
}

TEST_F(StarTournamentTest, TheTournamentReturnsEvenIfTheFirstLogoutCouldntBeStored) {
  Begin(Id);
  ReceiveStatus(StatusJoined);
  {
    Transaction neverCommitted(Data.Database);
    Data.Resets.ResetAll();
  }
  EXPECT_EQ(Tournament().EventId(), Id);
  Data.Resets.ResetAll();
  Data.User.UserId = User;
  StarTournamentEventManager::InsertTempEvents();
  EXPECT_EQ(Tournament().EventId(), Id);
}

TEST_F(StarTournamentTest, ThePrizeCanStillBeClaimedIfTheDiskWasFullAtTheStart) {
  Begin(Id);
  ReceiveStatus(StatusJoined);
  const GeneralEventManager restarted;  // without Init, which has failed
  Begin(NextId);
  EXPECT_EQ(Tournament().EventId(), Id);
  ReceiveStatus(StatusJoined);
  EXPECT_TRUE(Tournament().ShouldShowClaimButton());
}

}  // namespace
}  // namespace game
