// In cash mode, each win counts once and pays out once, no matter when the game is killed.
#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>

#include "board/level.h"
#include "board/level_builder.h"
#include "board/level_outcome.h"
#include "board/tap_listener.h"
#include "cash/cash_comfig_help.h"
#include "cash/cash_user_service.h"
#include "engine/http.h"
#include "engine/random.h"
#include "shell/addresses.h"
#include "support/board_fixture.h"
#include "support/killed_game.h"
#include "support/temporary_folder.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

constexpr int PlayedLevel = 6;

// Simulated reward server. For each reward that it pays, it adds one character to a file and advances the
// player by one level.
struct RewardServer {
  explicit RewardServer(const std::filesystem::path& folder) : File(folder / "paid") {
    SetAddress("RewardServer", "https://money.example/brisklet");
    CashUserService::OnOrganic = CashComfigHelp::OnOrganic;
    CashUserService::OnNonOrganic = CashComfigHelp::OnNonOrganic;
    CashUserService::HandleUserEntity(Account());
  }
  int PaidCount() const {
    std::error_code none;
    const auto size = std::filesystem::file_size(File, none);
    return none ? 0 : int(size);
  }
  int NextRewardId() const { return 10000 + PlayedLevel + PaidCount(); }
  UserEntity Account() const {
    return {.Token = "player.abc.def",
            .Level = PlayedLevel + PaidCount(),
            .Strength = 3,
            .Strength_ = 3,
            .Seconds_ = 600,
            .LId = NextRewardId()};
  }
  void RespondToAll() {
    while (!Http.Requests().empty()) {
      const engine::HttpRequest request = Http.Requests().front().Request;
      if (request.Url.ends_with("/login")) {
        Http.Respond(200, WriteEntity(Account()));
      } else if (request.Url.ends_with("/reward")) {
        if (request.Fields.at(1).Value == std::to_string(NextRewardId()))
          std::ofstream(File, std::ios::app) << '$';
        Http.Respond(200, WriteEntity(RewardEntity{.Id = NextRewardId()}));
      } else {
        Http.Respond(404);
      }
    }
  }

  engine::FakeHttp Http;
  const std::filesystem::path File;
};

// Wins the level, waits for the closing animation and claims the reward, as the win dialog does. Runs in a
// separate process, which is killed at some point after the call of `report`.
void WinUntilKilled(const std::filesystem::path& folder, const std::function<void(int)>& report) {
  BoardFixture bench({.Board = "b b\nr r",
                      .Moves = 2,
                      .Goals = {{"redcubegoal", 2}},
                      .LevelNo = PlayedLevel,
                      .PlayerFile = folder / "game.db"});
  RewardServer server(folder);
  CashUserService::StartEstimateCash();
  server.RespondToAll();
  bench.Tap(0, 0);
  while (!bench.Level().LevelWon()) bench.Step();
  report(1);
  while (HasPendingWin()) bench.Step();
  CashComfigHelp::OnReward(1);
  for (;; bench.Step()) server.RespondToAll();
}

// Simulates a restart of the game, up to the point where the map opens. `loginFirst`: whether the response to
// the login arrives before the pending win is completed.
void RestartGame(RewardServer& server, bool loginFirst) {
  if (!loginFirst) FinishPendingWin();
  CashUserService::StartEstimateCash();
  server.RespondToAll();
  if (loginFirst) FinishPendingWin();
  CashComfigHelp::ApplyLevel();
  EXPECT_TRUE(CashComfigHelp::IsCash);
}

TEST(CashWin, IsPaidOnceNoMatterWhenTheGameIsKilled) {
  engine::Random moments(13);
  const int kills = std::getenv("BRISKLET_LONG") ? 200 : 6;
  int claimed = 0;
  for (int i = 0; i < kills && !testing::Test::HasFailure(); ++i) {
    const support::TemporaryFolder folder;
    {
      PlayerData before(folder.Path() / "game.db");
      for (int no = 1; no < PlayedLevel; ++no) before.Levels.SaveOrUpdateLevel(no, 1000, 3);
    }
    ASSERT_TRUE(support::RunAndKillGame([&](const auto& report) { WinUntilKilled(folder.Path(), report); },
                                        i == 0 ? 0 : moments.Range(0, 400'000)));
    engine::ResetPerRun();
    const engine::MemoryFiles preferences;
    engine::Loop loop;
    PlayerData data(folder.Path() / "game.db");
    RewardServer server(folder.Path());
    claimed += server.PaidCount();
    for (int start = 0; start < 2; ++start) RestartGame(server, i % 2 == 0);
    EXPECT_EQ(server.PaidCount(), 1);
    EXPECT_EQ(data.Levels.GetHighestLevelUserWon(), PlayedLevel);
    EXPECT_GT(data.Levels.GetLevelEntity(PlayedLevel).Score, 0);
    engine::ResetPerRun();
  }
  std::printf("%d kills, %d of them after the claim\n", kills, claimed);
}

TEST(CashWin, TheBoardWaitsUntilTheServerHasConfirmedTheStart) {
  const support::TemporaryFolder folder;
  BoardFixture bench({.Board = "b b\nr r", .LevelNo = PlayedLevel});
  RewardServer server(folder.Path());
  DialogManager dialogs;
  CashUserService::StartEstimateCash();
  server.RespondToAll();
  engine::Loop::Instance()->LoadScene("GamePlayScene");
  LevelBuilder::BackgroundAssetsLoaded = false;
  bench.Step(60);
  EXPECT_FALSE(LevelBuilder::BackgroundAssetsLoaded) << "the loading screen must stay";
  server.Http.Respond(500);
  bench.Step(60);
  EXPECT_TRUE(LevelBuilder::BackgroundAssetsLoaded) << "the player must be able to retry";
  EXPECT_TRUE(TapListener::Instance()->BlockRequests.IsHeld());
  dialogs.CloseCurrentDialog();
  bench.Step(60);
  server.Http.Respond(200, WriteEntity(server.Account()));
  server.Http.Respond(200, R"({"Strength": 2, "Seconds": 600})");
  bench.Step();
  EXPECT_FALSE(TapListener::Instance()->BlockRequests.IsHeld());
  engine::ResetPerRun();
}

}  // namespace
}  // namespace game
