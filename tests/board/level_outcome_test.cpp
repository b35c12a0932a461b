// A win is stored exactly once, even if the game is killed.
#include "board/level_outcome.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "analytics/event_sender.h"
#include "app/focus_listener.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "engine/random.h"
#include "support/board_fixture.h"
#include "support/expect_failures.h"
#include "support/full_disk.h"
#include "support/killed_game.h"
#include "support/temporary_folder.h"

namespace game {
namespace {

using enum InventoryItemType;

constexpr int PlayedLevel = 6, MovesLeft = 3;  // the prize for this level is three special items of each type

BoardFixture::Setup WinningBoard(const std::filesystem::path& file = {}) {
  return {.Board = "b b\nr r",
          .Moves = MovesLeft + 1,
          .Goals = {{"redcubegoal", 2}},
          .Stars = {10, 1000, 100000},
          .LevelNo = PlayedLevel,
          .PlayerFile = file};
}

// Prepares a player who has reached the level and has 3 lives.
void ReachLevel(PlayerData& data) {
  for (int no = 1; no < PlayedLevel; ++no) data.Levels.SaveOrUpdateLevel(no, 1000, 3);
  data.Inventory.SetItemAmount(Life, 3, false, false);
}

// Simulates a restart of the game after it was killed during a level.
void RestartGame() {
  engine::ResetPerRun();
  FocusListener::RestoreGamePlayCrash();
  FinishPendingWin();
}

void ExpectWonOnce(PlayerData& data) {
  EXPECT_EQ(data.Levels.GetHighestLevelUserWon(), PlayedLevel);
  EXPECT_GT(data.Levels.GetLevelEntity(PlayedLevel).Score, MovesLeft * 1000)
      << "the remaining moves must earn points";
  EXPECT_EQ(data.Inventory.GetItemAmount(Life), 3);
  EXPECT_EQ(data.Inventory.GetItemAmount(Stars), 2);
  for (const InventoryItemType gift : {Rocket, Bomb, DiscoBall})
    EXPECT_EQ(data.Inventory.GetItemAmount(gift), 3) << Name(gift);
  EXPECT_FALSE(HasPendingWin());
}

// Wins the level, reports when the last goal has been met, and continues until the game is killed.
void WinUntilKilled(const std::filesystem::path& file, const std::function<void(int)>& report) {
  BoardFixture bench(WinningBoard(file));
  bench.Tap(0, 0);
  if (!bench.StepUntil([&] { return bench.Level().LevelWon(); })) return;
  report(1);
  for (;;) bench.Step();
}

TEST(LevelOutcomeTest, StoresAWinOnceNoMatterWhenTheGameIsKilled) {
  engine::Random moments(11);
  const int kills = std::getenv("BRISKLET_LONG") ? 200 : 5;
  for (int i = 0; i < kills && !testing::Test::HasFailure(); ++i) {
    const support::TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "game.db";
    ReachLevel(*std::make_unique<PlayerData>(file));
    const int microseconds = i == 0 ? 0 : moments.Range(0, 100'000);  // from the last goal to the kill
    ASSERT_TRUE(
        support::RunAndKillGame([&](const auto& report) { WinUntilKilled(file, report); }, microseconds));

    const engine::MemoryFiles preferences;
    PlayerData data(file);
    for (int start = 0; start < 2; ++start) RestartGame();
    ExpectWonOnce(data);
  }
}

TEST(LevelOutcomeTest, StoresAWinOnceTheDiskIsNoLongerFull) {
  support::ExpectFailures();
  const support::TemporaryFolder folder;
  support::FullDisk disk;
  BoardFixture bench(WinningBoard(folder.Path() / "game.db"));
  ReachLevel(bench.Data());
  disk.IsFull = true;
  bench.Tap(0, 0);
  ASSERT_TRUE(bench.StepUntil(HasPendingWin));
  EXPECT_EQ(bench.Data().Levels.GetHighestLevelUserWon(), PlayedLevel - 1);
  EXPECT_FALSE(LevelBuilder::LastLevel->MovedToNextLevel) << "the map must show only stored wins";
  EXPECT_EQ(ChestHelper::Instance()->StarCollectCount, 0) << "the map must show only stored stars";
  disk.IsFull = false;
  FinishPendingWin();
  ExpectWonOnce(bench.Data());
  EXPECT_TRUE(LevelBuilder::LastLevel->MovedToNextLevel);
  EventSender::Dispose();
  const auto reported = EventSender::CachedEvents();
  ASSERT_EQ(std::ranges::count(reported, "level_end", &EventSender::CachedEvent::st1), 1);
  const auto win = std::ranges::find(reported, "level_end", &EventSender::CachedEvent::st1);
  EXPECT_NE(win->data.find(R"("rocket":0)"), std::string::npos) << "reports the boosters before the win";
}

TEST(LevelOutcomeTest, GivesAPendingWinOnlyToItsOwnPlayer) {
  constexpr int winner = 11, other = 77;
  BoardFixture bench(WinningBoard());
  ReachLevel(bench.Data());
  bench.Data().User.UserId = winner;  // the player had no account when the level started
  LevelOutcome outcome = bench.Level().Outcome();
  SavePendingWin(outcome);
  bench.Data().User.UserId = other;
  FinishPendingWin();
  EXPECT_EQ(bench.Data().Levels.GetHighestLevelUserWon(), PlayedLevel - 1);
  EXPECT_FALSE(HasPendingWin());
}

TEST(LevelOutcomeTest, IgnoresADamagedPendingWin) {
  PlayerData data;
  data.SimpleProperties.UpdateOrCreateValueByKey(KeyPendingWin, "{ broken");
  support::ExpectFailures(1);
  EXPECT_FALSE(HasPendingWin());
}

// New players receive their account while they play the first level.
TEST(LevelOutcomeTest, ReportsAWinForAnAccountReceivedDuringTheLevel) {
  BoardFixture bench(WinningBoard());
  ReachLevel(bench.Data());
  LevelOutcome outcome = bench.Level().Outcome();
  SavePendingWin(outcome);
  bench.Data().User.UserId = 77;
  FinishWin(outcome);
  EventSender::Dispose();
  const auto reported = EventSender::CachedEvents();
  const auto win = std::ranges::find(reported, "level_end", &EventSender::CachedEvent::st1);
  ASSERT_NE(win, reported.end());
  EXPECT_NE(win->data.find(R"("user_id":"77")"), std::string::npos) << win->data;
}

TEST(LevelOutcomeTest, KeepsTheIdGoalsAndTimesOfAWin) {
  static std::optional<LevelOutcome> reported;
  static const LevelListener listening{LevelStep::ReportWin,
                                       [](const LevelOutcome& outcome) { reported = outcome; }};
  BoardFixture bench(WinningBoard());
  ReachLevel(bench.Data());
  bench.Level().Attempt.ReadyTime = 1000;
  const std::string game = bench.Level().GameId;
  LevelOutcome outcome = bench.Level().Outcome();
  outcome.EndTime = 1060;
  SavePendingWin(outcome);
  RestartGame();
  ASSERT_TRUE(reported);
  ASSERT_EQ(reported->Goals.size(), 1u);
  EXPECT_EQ(reported->Goals[0].Type, ItemType::SolidColor2);
  EXPECT_EQ(reported->Goals[0].TotalCount, 2);
  EXPECT_EQ(reported->EndTime - reported->ReadyTime, 60);
  EXPECT_EQ(reported->GameId, game);
}

// If a listener fails, only its own changes are rolled back.
TEST(LevelOutcomeTest, StoresTheWinEvenIfAListenerFails) {
  static bool fails;
  static const LevelListener faulty{LevelStep::ResetTries, [](const LevelOutcome&) {
                                      if (!fails) return;
                                      InventoryHelper::Instance()->AddItemAmount(Coins, 5, false);
                                      throw std::runtime_error("a fault");
                                    }};
  support::ExpectFailures(1);
  BoardFixture bench(WinningBoard());
  ReachLevel(bench.Data());
  const int coins = bench.Data().Inventory.GetItemAmount(Coins);
  fails = true;
  LevelOutcome outcome = bench.Level().Outcome();
  FinishWin(outcome);
  fails = false;
  EXPECT_EQ(bench.Data().Levels.GetHighestLevelUserWon(), PlayedLevel);
  EXPECT_EQ(bench.Data().Inventory.GetItemAmount(Coins), coins);
}

}  // namespace
}  // namespace game
