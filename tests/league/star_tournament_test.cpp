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

constexpr int Type = GeneralEventManager::STAR_TOURNAMENT;
constexpr int64_t Group = 903;

struct StarTournamentTest : testing::Test, support::EventFixture {
  static constexpr const char* State = "StarTournament7";
  void Begin(int64_t id, int64_t duration = 20000) { Announce({Event(id, Type, duration)}); }
  StarTournamentEventManager& Tournament() { return *GeneralEventManager::StarTournament(); }
  void ReceiveStatus(int status, std::vector<wire::StMemberInfo> members = {{.userId = User}},
                     int64_t group = Group) {
    Tournament().UpdateFromBackend(
        {.status = status, .groupId = group, .rank = 4, .members = std::move(members)});
  }
};

TEST_F(StarTournamentTest, StoredStatesAreUsedIfTheyAreStillValid) {
  struct Case {
    const char* Stored;
    int Status;
    bool IsAnnounced;
    const char* After;
  };
  for (const auto& [stored, status, isAnnounced, after] :
       {Case{"812:2:903:4", 2, false, "812:2:903:4"}, Case{"812:1:903:4", 0, true, "815:0:0:0"},
        Case{"815:1:903:4", 1, false, "815:1:903:4"}, Case{"815:2:903", 0, false, "815:0:0:0"}}) {
    Store(State, stored);
    Begin(815);
    EXPECT_EQ(Tournament().Status(), status) << stored;
    EXPECT_EQ(Tournament().ShouldShowAnnouncementPopup(), isAnnounced) << stored;
    EXPECT_EQ(Stored(State), after);
    Events.ResetAndRemoveEvent(Type, 815);
  }
}

TEST_F(StarTournamentTest, TheTournamentIsntAnnouncedInItsLastHours) {
  Begin(812, 10801);
  EXPECT_TRUE(Tournament().ShouldShowAnnouncementPopup());
  Clock.Advance(1);
  EXPECT_FALSE(Tournament().ShouldShowAnnouncementPopup());
}

TEST_F(StarTournamentTest, TheTournamentIsAnnouncedOnceEvenAfterARestart) {
  const auto readAgain = [&] {
    Events.ProcessData(EventDataHelper::Instance()->GetAllEligibleEvents().at(0));
  };
  Begin(812);
  readAgain();
  EXPECT_TRUE(Tournament().ShouldShowAnnouncementPopup());
  Tournament().AnnouncementPopupAnimationPlayed();
  readAgain();
  EXPECT_FALSE(Tournament().ShouldShowAnnouncementPopup());
}

TEST_F(StarTournamentTest, ThePrizeWaitsForThePlayer) {
  Begin(812);
  ReceiveStatus(2);
  EXPECT_TRUE(Tournament().ShouldShowInfoPopup());
  ReceiveStatus(2, {});
  EXPECT_EQ(Tournament().Leaderboard.size(), 1u) << "the players sent before must be kept";
  Clock.Advance(20000);
  ReceiveStatus(2, {});
  EXPECT_TRUE(Tournament().ShouldShowClaimButton());
  Clock.SetUtcSeconds(Clock.UtcSeconds() - 20000);
  EXPECT_FALSE(Tournament().ShouldShowClaimButton()) << "the device's clock was ahead";
  Clock.Advance(20000);
  Begin(815);
  EXPECT_EQ(Tournament().EventId(), 812);
  Tournament().ContinueRewards();
  EXPECT_EQ(Stored(State), "812:3:903:4");
  EXPECT_FALSE(Tournament().ShouldShowClaimButton());
}

TEST_F(StarTournamentTest, APrizeThatCouldntBeStoredCanBeClaimedLater) {
  ::support::ExpectFailures();
  Begin(812, 1);
  ReceiveStatus(2);
  Clock.Advance(1);
  ReceiveStatus(2);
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
  Begin(812, 1);
  Data.Database.ExecuteQuery("pragma query_only = 1");
  EXPECT_THROW(ReceiveStatus(2), SqliteException);
  Data.Database.ExecuteQuery("pragma query_only = 0");
  Clock.Advance(1);
  ::support::FakeGameServer server;
  Tournament().ClaimRewards([](bool) {});
  Data.Database.CacheInvalidated();
  ASSERT_TRUE(GeneralEventManager::StarTournament());
  EXPECT_TRUE(Tournament().IsWaitingForClaim());
}

TEST_F(StarTournamentTest, AReplacedTournamentEndsAndPaysItsPrizeFirst) {
  Begin(812);
  ReceiveStatus(2);
  Begin(815);
  EXPECT_EQ(Tournament().EventId(), 812);
  EXPECT_EQ(Tournament().Duration(), 0);
  ReceiveStatus(2);
  EXPECT_TRUE(Tournament().ShouldShowClaimButton());
  Tournament().ContinueRewards();
  Begin(815);
  EXPECT_EQ(Tournament().EventId(), 815);
}

TEST_F(StarTournamentTest, AnotherGroupMeansAnotherTournament) {
  Begin(812);
  ReceiveStatus(2);
  Tournament().InfoPopupAnimationPlayed();
  ReceiveStatus(2, {{.userId = User}}, 77);
  EXPECT_TRUE(Tournament().ShouldShowInfoPopup());
  ReceiveStatus(1, {}, 78);
  EXPECT_TRUE(Tournament().Leaderboard.empty());
}

TEST_F(StarTournamentTest, ALateResponseAboutTheLastTournamentIsIgnored) {
  Begin(812, 1);
  ReceiveStatus(2);
  Clock.Advance(1);
  ::support::FakeGameServer server;
  server.Reply(wire::MessageTypes::ST_STATUS_MSG,
               wire::StStatusResponseMessage{.status = 3, .groupId = Group, .rank = 2});
  BackendCaller::Send<StGetStatusCommand>(Group, false);
  server.Next();
  Tournament().ContinueRewards();
  Begin(815);
  server.Respond();
  EXPECT_EQ(Tournament().EventId(), 815);
  EXPECT_EQ(Tournament().Status(), 0);
}

// If the server no longer knows the ended tournament, it may respond with a later one. If that response were
// accepted, the player would get the later tournament's prize now, and again when it ends.
TEST_F(StarTournamentTest, TheGroupOfALaterTournamentPaysNoPrize) {
  Begin(812, 1);
  ReceiveStatus(2);
  Clock.Advance(1);
  ::support::FakeGameServer server;
  server.Reply(wire::MessageTypes::ST_STATUS_MSG,
               wire::StStatusResponseMessage{.status = 2, .groupId = 77, .rank = 1});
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
  Begin(812, 1);
  ReceiveStatus(2);
  Clock.Advance(1);
  ::support::FakeGameServer server;
  server.Refuse(wire::MessageTypes::ST_STATUS_MSG, wire::ResultCodes::RESULT_FAIL_GENERIC);
  for (const bool stays : {true, false}) {
    BackendCaller::Send<StGetStatusCommand>(Group, false);
    server.Respond();
    EXPECT_EQ(GeneralEventManager::StarTournament() != nullptr, stays);
    Clock.Advance(86400);
  }
}

TEST_F(StarTournamentTest, APlayerWithoutAGroupHasntJoinedWhateverTheServerSays) {
  Begin(812, 1);
  ReceiveStatus(300000000, {}, 0);
  Clock.Advance(1);
  EXPECT_FALSE(GeneralEventManager::StarTournament()) << "it would claim the prize of the next tournament";
}

// A single typo in the list of prizes must not cost every player their prize.
TEST_F(StarTournamentTest, NothingCanBeClaimedUntilThePrizesAreValid) {
  ::support::FakeGameServer server;
  server.Reply(wire::MessageTypes::ST_STATUS_MSG,
               wire::StStatusResponseMessage{.status = 2, .groupId = Group, .rank = 4});
  wire::EventData event = Event(812, Type, 1, R"({"rewards":[{"id":1,"amount":500,"rank":4}})");
  Announce({event});
  ReceiveStatus(2);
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
  Begin(812);
  ReceiveStatus(2);
  Data.Resets.ResetAll();
  EXPECT_FALSE(GeneralEventManager::StarTournament());
  StarTournamentEventManager::InsertTempEvents();
  EXPECT_FALSE(GeneralEventManager::StarTournament()) << "this is another player";
  Data.User.UserId = User;
  StarTournamentEventManager::InsertTempEvents();
  EXPECT_EQ(Tournament().Status(), 2);
}

TEST_F(StarTournamentTest, TheTournamentReturnsLaterIfTheDiskIsFull) {
  Begin(812);
  ReceiveStatus(2);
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
  EXPECT_EQ(Tournament().Status(), 2);
}

TEST_F(StarTournamentTest, TheTournamentReturnsEvenIfTheFirstLogoutCouldntBeStored) {
  Begin(812);
  ReceiveStatus(2);
  {
    Transaction neverCommitted(Data.Database);
    Data.Resets.ResetAll();
  }
  EXPECT_EQ(Tournament().EventId(), 812);
  Data.Resets.ResetAll();
  Data.User.UserId = User;
  StarTournamentEventManager::InsertTempEvents();
  EXPECT_EQ(Tournament().EventId(), 812);
}

TEST_F(StarTournamentTest, ThePrizeCanStillBeClaimedIfTheDiskWasFullAtTheStart) {
  Begin(812);
  ReceiveStatus(2);
  const GeneralEventManager restarted;  // without Init, which has failed
  Begin(815);
  EXPECT_EQ(Tournament().EventId(), 812);
}

}  // namespace
}  // namespace game
