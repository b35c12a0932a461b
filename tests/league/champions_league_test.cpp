#include <gtest/gtest.h>

#include "app/game_run.h"
#include "backend/backend_caller.h"
#include "board/level_outcome.h"
#include "data/gifts.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/loop.h"
#include "league/cl_commands.h"
#include "league/league_player.h"
#include "support/fake_game_server.h"

namespace game {
namespace {

using support::GroupId;
using support::LeagueDuration;
using support::LeagueStatus;
using support::Member;
using support::NextLeagueId;
using support::PlayerId;
using enum ClStatusType;
using League = ChampionsLeagueHelper;

struct ChampionsLeagueTest : testing::Test {
  ChampionsLeagueTest() { support::WinEveryLevel(Data); }

  League& Helper() { return *League::Instance(); }
  // Enters the league. The player takes the last of three places, because the player before them has reached
  // the same stage earlier.
  void Enter(int stage = 1) {
    Helper().UpdateStatusFromBackend(LeagueStatus(OPEN));
    Helper().JoinChampionsLeague(
        wire::ClLeaderboard{GroupId, {Member(3, 9), Member(PlayerId, stage, 50), Member(4, stage, 40)}});
  }
  void WinStage(int stars) { Helper().IncreaseLevelIndex(stars); }
  static wire::ClStatusResponseMessage FinishedWithInvalidPrizes() {
    wire::ClStatusResponseMessage status = LeagueStatus(FINISHED);
    status.rewards.pop_back();  // the closing bracket
    return status;
  }

  engine::FakeClock Clock;
  engine::MemoryFiles Files;
  engine::Loop Loop;
  GameRun Run;
  ::support::FakeGameServer Server;
  PlayerData& Data = *Run.Data;
};

TEST_F(ChampionsLeagueTest, APlayerWhoHasWonEveryLevelCanEnterPlayAndClaimThePrize) {
  Helper().UpdateStatusFromBackend(LeagueStatus(OPEN));
  EXPECT_TRUE(League::CanJoinChampionsLeague());
  EXPECT_FALSE(League::IsInChampionsLeague());

  Enter();
  EXPECT_TRUE(League::IsRunning());
  EXPECT_EQ(League::Rank(), 3);
  EXPECT_EQ(League::LeagueId(), support::LeagueId);
  for (int i = 0; i < 4; ++i) WinStage(2);
  EXPECT_EQ(League::CurrentStage(), 5);
  EXPECT_EQ(League::Level(), 13);  // after the third stage, the list starts again
  EXPECT_EQ(League::MoveCount(), 3);
  EXPECT_FALSE(League::IsLevelsSynced());

  Clock.Advance(LeagueDuration);
  Helper().UpdateStatusFromBackend(LeagueStatus(FINISHED));
  EXPECT_TRUE(League::CanClaimRewards());
  Helper().ClaimRewards([](bool) {});
  Server.Respond();
  EXPECT_EQ(League::Status(), CLOSED);
  EXPECT_TRUE(League::ShouldShowRankAfterChampionsLeague());
  const League restarted;
  EXPECT_EQ(League::Rank(), 3);
  EXPECT_EQ(League::GroupId(), GroupId);
  EXPECT_EQ(League::GetRewards().ForRank(1), (Reward{InventoryItemType::Coins, support::FirstPrize}));
}

TEST_F(ChampionsLeagueTest, NothingCanBeClaimedUntilThePrizesAreValid) {
  Enter();
  Helper().UpdateStatusFromBackend(FinishedWithInvalidPrizes());
  EXPECT_FALSE(League::CanClaimRewards()) << "the player would lose the prize";
  Helper().UpdateStatusFromBackend(LeagueStatus(FINISHED));
  EXPECT_TRUE(League::CanClaimRewards());
}

// The server offers no new league until the prize of the old one is claimed. So after a day, the game claims
// even an invalid prize.
TEST_F(ChampionsLeagueTest, InvalidPrizesDontBlockTheNextLeagueForLong) {
  constexpr int day = 86400;
  Enter();
  for (const ClStatusType expected : {FINISHED, CLOSED}) {
    Helper().UpdateStatusFromBackend(FinishedWithInvalidPrizes());
    EXPECT_EQ(League::Status(), expected);
    Clock.Advance(day);
  }
  EXPECT_EQ(Server.NextCommands(), std::vector{wire::MessageTypes::CL_CLAIM_MSG});
}

TEST_F(ChampionsLeagueTest, APrizeFromALaterVersionStaysInTheInventory) {
  Enter();
  wire::ClStatusResponseMessage status = LeagueStatus(FINISHED);
  status.rewards = R"({"rewards":[{"id":60,"amount":4,"rank":3}]})";
  Helper().UpdateStatusFromBackend(status);
  const Reward prize = League::GetRewards().ForRank(League::Rank());
  Gifts::Claim({prize});
  EXPECT_EQ(Data.Inventory.GetItemAmount(InventoryItemType(60)), 4);
}

TEST_F(ChampionsLeagueTest, ThePrizeCanBeClaimedUntilTheServerHasResponded) {
  Enter();
  Helper().UpdateStatusFromBackend(LeagueStatus(FINISHED));
  Helper().ClaimRewards([](bool) {});
  League afterACrash;
  afterACrash.UpdateStatusFromBackend(LeagueStatus(CLOSED));
  afterACrash.UpdateStatusFromBackend(LeagueStatus(OPEN, NextLeagueId));
  EXPECT_TRUE(League::CanClaimRewards());
  EXPECT_EQ(League::LeagueId(), support::LeagueId);

  Server.Refuse(wire::MessageTypes::CL_CLAIM_MSG, wire::ResultCodes::RESULT_FAIL_GENERIC);
  Server.Respond();
  afterACrash.UpdateStatusFromBackend(LeagueStatus(OPEN, NextLeagueId));
  EXPECT_TRUE(League::CanJoinChampionsLeague());
}

TEST_F(ChampionsLeagueTest, NewLevelsHideTheLeagueButThePlayerStillGetsThePrize) {
  Enter();
  Data.ServerInfo.MaxLevel = support::LastLevel + 50;  // in the next version of the game
  EXPECT_FALSE(League::IsInChampionsLeague());
  EXPECT_FALSE(League::ShouldShowRank()) << "the league isn't over";
  LevelOutcome played({.LevelNo = 12, .LeagueStage = 1});
  SavePendingWin(played);
  FinishPendingWin();
  EXPECT_EQ(League::LevelNo(), 2);
  EXPECT_TRUE(std::ranges::count(Server.NextCommands(), wire::MessageTypes::CL_SYNC_LEVEL_MSG))
      << "the won stage must be reported";
  Constants::Config->MaxLevel = Data.ServerInfo.MaxLevel;  // the player has updated the game
  EXPECT_FALSE(League::IsInChampionsLeague());
  Clock.Advance(LeagueDuration);
  Helper().UpdateStatusFromBackend(LeagueStatus(FINISHED));
  SavePendingWin(played);
  FinishPendingWin();
  EXPECT_EQ(League::LevelNo(), 3) << "the stage was started before the league ended";
  EXPECT_TRUE(League::CanClaimRewards());
  Helper().UpdateStatusFromBackend(LeagueStatus(OPEN, NextLeagueId));
  EXPECT_FALSE(League::CanJoinChampionsLeague());
}

TEST_F(ChampionsLeagueTest, AStageWonDuringARequestIsReportedLater) {
  Enter();
  WinStage(3);
  const int reportedLevel = League::LevelNo(), stars = League::TotalStarCountSinceLevelSync();
  WinStage(2);
  Helper().LevelSynced(reportedLevel, stars);
  EXPECT_FALSE(League::IsLevelsSynced());
  BackendCaller::Send<CLSyncLevelCommand>();
  const auto report = Server.Body<wire::ClSyncLevelMessage>();
  EXPECT_EQ(report.ClId, support::LeagueId);
  EXPECT_EQ(report.index, 3) << "the third stage";
  EXPECT_EQ(report.levelId, 8);
  EXPECT_EQ(report.star, 2) << "the stars of the first stage were reported before";
  Server.Respond();
  EXPECT_TRUE(League::IsLevelsSynced());
}

TEST_F(ChampionsLeagueTest, TheServerNeverLowersTheStageExceptInANewLeague) {
  Enter(4);  // on another device
  EXPECT_EQ(League::LevelNo(), 4);
  wire::ClStatusResponseMessage status = LeagueStatus(CONNECTED);
  status.leaderboard = wire::ClLeaderboard{GroupId, {Member(PlayerId, 2)}};
  Helper().UpdateStatusFromBackend(status);
  EXPECT_EQ(League::LevelNo(), 4);
  // The server says once by mistake that the player hasn't entered the league.
  for (const auto answer : {OPEN, CONNECTED}) Helper().UpdateStatusFromBackend(LeagueStatus(answer));
  EXPECT_EQ(League::LevelNo(), 4);
  // This device hears of the next league before the player enters it on the other one.
  Helper().UpdateStatusFromBackend(LeagueStatus(OPEN, NextLeagueId));
  EXPECT_EQ(League::LevelNo(), 1);
  while (League::LevelNo() < 4) WinStage(3);  // older versions of the game kept the stage
  status.ClId = NextLeagueId;
  Helper().UpdateStatusFromBackend(status);
  EXPECT_EQ(League::LevelNo(), 2);
}

TEST_F(ChampionsLeagueTest, ThePlaceInAPastLeagueIsShownOnlyToItsPlayer) {
  Enter();
  Data.Resets.Reset();
  support::WinEveryLevel(Data, PlayerId + 1);
  EXPECT_EQ(League::Status(), CLOSED);
  EXPECT_FALSE(League::ShouldShowRankAfterChampionsLeague());
  support::WinEveryLevel(Data, PlayerId);
  EXPECT_EQ(League::Rank(), 3);
}

// The progress is stored as "stages won:stars".
TEST_F(ChampionsLeagueTest, DamagedProgressIsReadAsFarAsPossible) {
  const std::pair<const char*, ClLevelInfo> progress[] = {{"4:7", {4, 7}}, {"7", {7, 0}}, {"7:2:1", {}},
                                                          {"x:3", {0, 3}}, {"", {}},      {":", {}}};
  for (const auto& [text, expected] : progress) EXPECT_EQ(ClLevelInfo::Parse(text), expected) << text;
}

TEST_F(ChampionsLeagueTest, DamagedDataDoesntAffectOtherData) {
  Enter();
  for (const char* rewards :
       {"", "{", "[]", R"({"rewards":[{"id":"coins"}]})", R"({"rewards":[{"id":10,"amount":1,"rank":1}]})"}) {
    Data.SimpleProperties.UpdateOrCreateValueByKey(KeyChampionsLeagueRewards, rewards);
    EXPECT_TRUE(League::GetRewards().Empty()) << rewards;
    EXPECT_EQ(League::GetRewards().IsValid(), !*rewards)
        << "unknown prizes aren't the same as no prizes: " << rewards;
  }
  Data.SimpleProperties.UpdateOrCreateValueByKey(KeyChampionsLeagueLevels,
                                                 "\n12\nx,2\n-3,1\n9,4,4\n 17 , +6\r\n17,2\n,");
  Data.SimpleProperties.UpdateOrCreateValueByKey(KeyChampionsLeagueStatus, "Connected?");
  const League restarted;
  EXPECT_EQ(League::Status(), CLOSED);
  EXPECT_EQ(League::Level(), 17) << "the first valid line";
  EXPECT_EQ(League::MoveCount(), 6);
}

}  // namespace
}  // namespace game
