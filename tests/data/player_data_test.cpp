#include "data/player_data.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>
#include <map>

#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/paid_goods.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/guard.h"
#include "engine/random.h"
#include "support/assets_folder.h"
#include "support/full_disk.h"
#include "support/killed_game.h"
#include "support/power_cut.h"

namespace game {
namespace {

using enum InventoryItemType;

struct PlayerFile : testing::Test {
  support::TemporaryFolder Folder;
  engine::MemoryFiles Preferences;
  std::filesystem::path File = Folder.Path() / "game.db";
};

TEST_F(PlayerFile, KeepsTheDeviceIdAndCountsStarts) {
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

TEST_F(PlayerFile, RemembersWhoThePlayerIs) {
  {
    PlayerData data(File);
    data.User.UserId = 7;
    data.User.Token = "secret";
    data.User.FacebookId = "9001";
    data.User.WriteToDb();
    data.User.UpdateNickName("Zoe");
    data.User.UpdateUserTeam(5, "Cats", 20);
    data.Inventory.SetUserType(UserType::USER_TYPE_PAID, true);
  }
  const PlayerData data(File);
  const UserIdHelper& user = data.User;
  EXPECT_EQ(std::tuple(user.UserId, user.Token, user.FacebookId), std::tuple(7, "secret", "9001"));
  EXPECT_EQ(user.NickName(), "Zoe");
  EXPECT_EQ(std::tuple(user.TeamId(), user.TeamName(), user.TeamMemberCount()), std::tuple(5, "Cats", 20));
  EXPECT_TRUE(user.IsPaidUser);
}

TEST_F(PlayerFile, StartsAsACopyOfTheShippedFile) {
  const support::AssetsFolder assets;
  const engine::DiskFiles disk(Folder.Path());
  PlayerData(assets.Path() / "game.db").Inventory.AddItemAmount(Coins, 7, false);
  PlayerData(File).Inventory.AddItemAmount(Coins, 1, false);
  EXPECT_EQ(PlayerData(File).Inventory.GetItemAmount(Coins), 8);
}

constexpr size_t PageSize = 4096;  // of SQLite
const std::string garbage(PageSize, 'x');

// Returns the first page of each table and index, counted from 1.
std::map<std::string, size_t> FirstPages(PlayerData& data) {
  std::map<std::string, size_t> pages;
  for (const DataRow& row : data.Database.ExecuteQuery("select name, rootpage from sqlite_master"))
    pages[*row[0].AsText()] = size_t(row[1].AsInt64());
  return pages;
}
std::string ReplacePage(std::string file, size_t page, std::string_view content) {
  return file.replace((page - 1) * PageSize, PageSize, content);
}

TEST_F(PlayerFile, IsReplacedIfItIsUnreadable) {
  for (int damages = 1; damages <= 2; ++damages) {
    std::ofstream(File) << garbage << damages;
    EXPECT_EQ(PlayerData::Open(File)->Settings.PlayCount, 1);
    EXPECT_EQ(PlayerData::Open(File)->Settings.PlayCount, 2);
  }
  const auto damagedFile = [&](const char* ending) {
    return engine::DiskFiles(Folder.Path()).Read(File.string() + ending);
  };
  EXPECT_EQ(damagedFile(".damaged"), garbage + "1");
  EXPECT_EQ(damagedFile(".damaged2"), garbage + "2");
}

TEST_F(PlayerFile, LosesNoMoreThanADamagedPage) {
  constexpr int many = 500;
  std::map<std::string, size_t> pages;
  {
    PlayerData data(File);
    Transaction transaction(data.Database);
    for (int i = 1; i <= many; ++i) data.Inbox.AddEntry("Ann", "life " + std::to_string(i), i, 0);
    data.Once.CompleteKey("shown");
    data.Levels.SaveOrUpdateLevel(7, 1000, 3);
    transaction.Commit();
    pages = FirstPages(data);
  }
  const std::string stored = *engine::DiskFiles(Folder.Path()).Read(File);

  const struct {
    const char* Name;
    size_t Page;
    int LeastLives, Shown;  // remaining after the repair
  } damages[] = {
      {"the middle of a table, with rows on both sides", stored.find("life 250") / PageSize + 1, many / 2, 1},
      {"a small table", pages.at("once_operations"), many, 0},
      {"an index", pages.at("sqlite_autoindex_simple_properties_1"), many, 1},
      {"an empty table", pages.at("PlayersLeaderboard"), many, 1},
  };
  for (const auto& damage : damages) {
    SCOPED_TRACE(damage.Name);
    std::ofstream(File, std::ios::binary) << ReplacePage(stored, damage.Page, garbage);
    const auto data = PlayerData::Open(File);
    EXPECT_EQ(data->Settings.PlayCount, 2);
    EXPECT_GE(data->Inbox.GetCount(), damage.LeastLives);
    EXPECT_EQ(data->Once.FindValue("shown"), damage.Shown);
    EXPECT_EQ(data->Levels.GetHighestLevelUserWon(), 7);
    data->Once.CompleteKey("shown");
    data->Players.UpdateCurrentUser();
    EXPECT_EQ(data->Database.ExecuteQuery("pragma integrity_check"), (DataTable{{"ok"}}));
  }
}

// When the backup was made, the player had 100 coins, a hammer and a win whose celebration hadn't ended.
// Since then, they have won a level and bought another hammer.
TEST_F(PlayerFile, RestoresLostDataFromTheBackup) {
  std::map<std::string, size_t> pages;
  {
    PlayerData data(File);
    data.Inventory.AddItemAmount(Coins, 100, false);
    data.Inventory.AddItemAmount(Hammer, 1, false);
    data.Levels.SaveOrUpdateLevel(7, 1000, 3);
    PaidGoods::Record({{Coins, 500}});
    data.SimpleProperties.UpdateOrCreateValueByKey(KeyPendingWin, "{}");
    data.Database.CreateDailyBackup();
    data.Database.DeleteBackup();  // as when the account changes
    data.Database.CreateDailyBackup();
    data.SyncProperties.DeleteByKey(KeyUnconfirmedGoods);
    data.SimpleProperties.DeleteByKey(KeyPendingWin);
    data.Levels.SaveOrUpdateLevel(8, 1000, 3);
    EXPECT_TRUE(data.Inventory.SpendItemIfPossible(Coins, 90, false));
    data.Inventory.AddItemAmount(Hammer, 1, false);
    pages = FirstPages(data);
  }
  const std::string stored = *engine::DiskFiles(Folder.Path()).Read(File);
  const size_t tables = 1, balances = pages.at("Inventory"), levels = pages.at("Levels");
  const std::string levelsPage = stored.substr((levels - 1) * PageSize, PageSize);
  struct Damage {
    const char* What;
    std::string File;
    int Level;
  } damages[] = {{"the list of tables", ReplacePage(stored, tables, garbage), 7},
                 {"the balances", ReplacePage(stored, balances, garbage), 8},
                 {"the balances, overwritten by another page", ReplacePage(stored, balances, levelsPage), 8},
                 {"the second half", stored.substr(0, stored.size() / 2), 7},
                 {"all of it", "", 7}};
  for (const Damage& damage : damages) {
    SCOPED_TRACE(damage.What);
    std::ofstream(File, std::ios::binary) << damage.File;
    const auto data = PlayerData::Open(File);
    EXPECT_GE(data->Levels.GetHighestLevelUserWon(), damage.Level);
    EXPECT_EQ(data->Inventory.GetItemAmount(Coins), 100);
    EXPECT_EQ(data->Inventory.GetItemAmount(Hammer), 1) << "coins and boosters must be restored together";
    EXPECT_FALSE(data->SyncProperties.KeyExists(KeyUnconfirmedGoods))
        << "confirmed purchases must not be restored";
    EXPECT_FALSE(data->SimpleProperties.KeyExists(KeyPendingWin))
        << "a win that was counted must not be restored";
    EXPECT_EQ(data->Database.ExecuteQuery("pragma integrity_check"), (DataTable{{"ok"}}));
  }
}

TEST_F(PlayerFile, IsReplacedByTheRepairedFileEvenIfTheGameWasKilled) {
  PlayerData(File).Inventory.AddItemAmount(Coins, 7, false);
  std::filesystem::rename(File, File.string() + ".complete");
  for (const char* rest : {"", "-wal"}) std::ofstream(File.string() + rest) << garbage;
  EXPECT_EQ(PlayerData::Open(File)->Inventory.GetItemAmount(Coins), 7);
  EXPECT_EQ(PlayerData::Open(File)->Settings.PlayCount, 3) << "the file must be replaced only once";
}

TEST_F(PlayerFile, StaysReadableOnAFullDiskAndIsWritableAfterwards) {
  engine::FakeClock clock;
  support::FullDisk disk;
  disk.IsFull = true;
  EXPECT_THROW(PlayerData::Open(File), SqliteException) << "a new player can't start on a full disk";
  disk.IsFull = false;
  {
    const auto data = PlayerData::Open(File);
    data->Inventory.AddItemAmount(Coins, 100, false);
    data->Lives.CurrentLifeData();  // starts the wait for the next life
  }

  disk.IsFull = true;
  const auto data = PlayerData::Open(File);
  EXPECT_THROW(std::ignore = data->Inventory.SpendItemIfPossible(Coins, 10, false), SqliteException);
  EXPECT_THROW(data->Lives.Refill(), SqliteException);
  EXPECT_EQ(data->Inventory.GetItemAmount(Coins), 100);
  EXPECT_EQ(data->Lives.GetNumberOfLives(), 0);
  clock.Advance(2 * data->Lives.CurrentFillDuration());
  EXPECT_EQ(data->Lives.CurrentLifeData().LivesCount, 2)
      << "regained lives must count before they are stored";
  disk.IsFull = false;
  EXPECT_EQ(data->Lives.CurrentLifeData().LivesCount, 2);
  EXPECT_EQ(data->Lives.GetNumberOfLives(), 2);
  EXPECT_TRUE(data->Inventory.SpendItemIfPossible(Coins, 10, false));
  data->Lives.Refill();
  EXPECT_EQ(data->Inventory.GetItemAmount(Coins), 100 - 10);
  EXPECT_EQ(data->Lives.GetNumberOfLives(), data->Lives.MaximumLifes());
}

// Copies of the database need space, which is missing when the wipe is stored.
TEST_F(PlayerFile, LeavesNoCopiesEvenIfTheDiskIsTooFullForAWipe) {
  support::FullDisk disk;
  PlayerData data(File);
  data.Inventory.AddItemAmount(Coins, 100, false);
  const auto copy = Preferences.DataFolder() / "game.db.damaged";
  Preferences.Write(copy, "coins", engine::FileAccess::OwnerOnly);
  disk.IsFull = true;
  EXPECT_THROW(data.Resets.WipeAll(), SqliteException);
  EXPECT_FALSE(Preferences.Exists(copy));
  EXPECT_EQ(data.Inventory.GetItemAmount(Coins), 100);
}

TEST_F(PlayerFile, ReloadsChangesByAnotherInstance) {
  PlayerData data(File);
  data.Inventory.AddItemAmount(Coins, 100, false);
  data.Levels.SaveOrUpdateLevel(1, 10, 1);
  data.Database.Close();
  {
    SqliteDatabase other(File);
    other.ExecuteUpdate("update Inventory set amount = 20");
    other.ExecuteUpdate("update Levels set levelNo = 2");
    EXPECT_FALSE(data.Database.Reopen());
  }
  EXPECT_TRUE(data.Database.Reopen());
  EXPECT_FALSE(data.Inventory.SpendItemIfPossible(Coins, 50, false));
  EXPECT_EQ(data.Levels.GetHighestLevelUserWon(), 2);
}

// Wins one level after another, and reports each as soon as it is stored.
void PlayUntilKilled(const std::filesystem::path& file, const std::function<void(int)>& report) {
  PlayerData data(file);
  for (int level = data.Levels.GetHighestLevelUserWon() + 1;; ++level) {
    {
      Transaction transaction(data.Database);
      data.Inventory.AddItemAmount(Coins, 1, false);
      data.Inventory.AddItemAmount(Stars, 1, false);
      transaction.Commit();
    }
    data.Levels.SaveOrUpdateLevel(level, level * 10, 3);
    report(level);
  }
}

TEST_F(PlayerFile, SurvivesAPowerCutEvenThoughOpeningDoesNotWaitForTheDisk) {
  const support::PowerCut disk;
  for (const int coins : {1, 2}) {
    const int before = disk.SyncCount();
    PlayerData data(File);
    EXPECT_EQ(disk.SyncCount(), before);
    data.Inventory.AddItemAmount(Coins, 1, false);
    const support::TemporaryFolder copy;
    disk.CopySyncedFiles(Folder.Path(), copy.Path());
    const PlayerData after(copy.Path() / "game.db");
    EXPECT_EQ(after.Inventory.GetItemAmount(Coins), coins);
    EXPECT_EQ(after.User.DeviceId, data.User.DeviceId);
  }
}

TEST_F(PlayerFile, StoresTheFirstCoinsAndLivesTogether) {
  const support::PowerCut power;
  const support::FullDisk disk;
  PlayerData data(File);
  for (int i = 0; i < 2; ++i) data.Inventory.AddItemAmount(Stars, 1, false);  // creates the file
  disk.IsFull = true;
  EXPECT_THROW(data.Inventory.SetInitialValues(), SqliteException);
  EXPECT_EQ(data.Inventory.GetItemAmount(Coins), 0);
  disk.IsFull = false;
  const int before = power.SyncCount();
  data.Inventory.SetInitialValues();
  EXPECT_EQ(power.SyncCount(), before + 1) << "a power cut must not come between them";
  EXPECT_EQ(data.Inventory.GetItemAmount(Coins), InventoryHelper::DefaultUserCoins);
  EXPECT_EQ(data.Lives.GetNumberOfLives(), data.Inventory.DefaultUserLife);
}

TEST_F(PlayerFile, LosesNoStoredDataWhenTheGameIsKilled) {
  engine::Random random(7);
  const int kills = std::getenv("BRISKLET_LONG") ? 200 : 6;
  int played = 0;
  for (int i = 0; i < kills; ++i) {
    const int delayMicroseconds = random.Range(0, 10000);
    const bool whileStarting = i % 3 == 0;
    const auto last = support::RunAndKillGame([&](const auto& report) { PlayUntilKilled(File, report); },
                                              delayMicroseconds, whileStarting);
    played = std::max(played, last.value_or(0));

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
