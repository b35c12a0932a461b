#include "data/player_data.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>

#include "engine/chance.h"
#include "engine/files.h"
#include "engine/guard.h"
#include "support/assets_folder.h"
#include "support/expect_failures.h"

namespace game {
namespace {

using enum InventoryItemType;

struct PlayerFile : testing::Test {
  support::TemporaryFolder Folder;
  engine::MemoryFiles Preferences;
  std::filesystem::path File = Folder.Path() / "game.db";
};

TEST_F(PlayerFile, KnowsTheInstallationAgainAndCountsItsStarts) {
  std::string deviceId;
  for (int start : {1, 2, 3}) {
    const PlayerData data(File);
    EXPECT_EQ(data.Settings.PlayCount, start);
    if (start == 1) deviceId = data.User.DeviceId;
    EXPECT_EQ(data.User.DeviceId, deviceId);
    EXPECT_EQ(deviceId.size(), 22u);
    EXPECT_EQ(data.User.UserId, 0);
  }
}

TEST_F(PlayerFile, BeginsAsACopyOfTheOneThatShips) {
  const support::AssetsFolder assets;
  const engine::DiskFiles disk(Folder.Path());
  PlayerData(assets.Path() / "game.db").Inventory.AddItemAmount(Coins, 7, false);
  PlayerData(File).Inventory.AddItemAmount(Coins, 1, false);
  EXPECT_EQ(PlayerData(File).Inventory.GetItemAmount(Coins), 8);
}

TEST_F(PlayerFile, IsSetAsideWhenItIsDamaged) {
  support::ExpectFailures(1);
  const std::string garbage(5000, 'x');
  std::ofstream(File) << garbage;
  EXPECT_EQ(PlayerData::Open(File)->Settings.PlayCount, 1);
  EXPECT_EQ(PlayerData::Open(File)->Settings.PlayCount, 2);
  EXPECT_EQ(std::filesystem::file_size(Folder.Path() / "game.db.damaged"), garbage.size());

  uint64_t size = 0;
  {
    PlayerData data(File);
    size = std::filesystem::file_size(File);
    Transaction together(data.Database);
    for (int level = 1; level <= 500; ++level) data.Levels.SaveOrUpdateLevel(level, 1, 1);
    together.Commit();
  }
  std::fstream(File, std::ios::binary | std::ios::in | std::ios::out).seekp(int64_t(size)) << garbage;
  EXPECT_EQ(PlayerData::Open(File)->Settings.PlayCount, 1) << "only the levels are damaged";
}

// Runs something in a process of its own, which ends with the number given back.
template <class F>
pid_t Fork(F run) {
  const pid_t child = fork();
  if (child != 0) return child;
  int result = 255;
  engine::Guarded("Fork", [&] { result = run(); });
  _exit(result);
}

TEST_F(PlayerFile, OpensOnAFullDisk) {
  PlayerData(File).Levels.SaveOrUpdateLevel(7, 100, 3);
  const pid_t player = Fork([&] {
    signal(SIGXFSZ, SIG_IGN);
    const rlimit none{0, 0};
    setrlimit(RLIMIT_FSIZE, &none);
    const PlayerData data(File);
    return data.Levels.GetHighestLevelUserWon();
  });
  int status = 0;
  waitpid(player, &status, 0);
  EXPECT_EQ(WEXITSTATUS(status), 7);
}

// Wins one level after the other and reports each as soon as it is stored.
int PlayUntilKilled(const std::filesystem::path& file, int reports) {
  PlayerData data(file);
  for (int level = data.Levels.GetHighestLevelUserWon() + 1;; ++level) {
    {
      Transaction together(data.Database);
      data.Inventory.AddItemAmount(Coins, 1, false);
      data.Inventory.AddItemAmount(Stars, 1, false);
      together.Commit();
    }
    data.Levels.SaveOrUpdateLevel(level, level * 10, 3);
    if (write(reports, &level, sizeof level) != sizeof level) return 1;
  }
}

// Lets somebody play and kills the game after that time: counted from its start, or from the first level won.
// Gives the last level reported, or 0.
int KillWhilePlaying(const std::filesystem::path& file, bool whileStarting, int microseconds) {
  int reports[2];
  if (pipe(reports) != 0) return -1;
  const pid_t player = Fork([&] {
    close(reports[0]);
    return PlayUntilKilled(file, reports[1]);
  });
  close(reports[1]);
  int last = 0;
  const auto hear = [&] { return read(reports[0], &last, sizeof last) == sizeof last; };
  if (!whileStarting) hear();
  usleep(unsigned(microseconds));
  kill(player, SIGKILL);
  waitpid(player, nullptr, 0);
  while (hear()) continue;
  close(reports[0]);
  return last;
}

TEST_F(PlayerFile, LacksNothingThatWasStoredWhenTheGameIsKilled) {
  engine::Chance moments(7);
  const int kills = std::getenv("BRISKLET_LONG") ? 200 : 6;
  int played = 0;
  for (int i = 0; i < kills; ++i) {
    played = std::max(played, KillWhilePlaying(File, i % 3 == 0, moments.Range(0, 10000)));

    PlayerData data(File);
    ASSERT_EQ(data.Database.ExecuteQuery("pragma integrity_check"), (DataTable{{"ok"}}));
    const int highest = data.Levels.GetHighestLevelUserWon();
    ASSERT_GE(highest, played);
    ASSERT_EQ(
        data.Database.ExecuteQuery("select count(*) from Levels where score = levelNo * 10 and stars = 3"),
        (DataTable{{highest}}));
    ASSERT_GE(data.Inventory.GetItemAmount(Coins), highest);
    ASSERT_EQ(data.Inventory.GetItemAmount(Coins), data.Inventory.GetItemAmount(Stars));
  }
  EXPECT_GT(played, 0);
}

}  // namespace
}  // namespace game
