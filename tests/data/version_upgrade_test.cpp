#include "data/version_upgrade.h"

#include <gtest/gtest.h>

#include "data/event_dao.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/player_data.h"
#include "engine/files.h"
#include "shell/constants.h"
#include "support/temporary_folder.h"
#include "wire/codec.h"
#include "wire/progress_messages.h"

namespace game {
namespace {

constexpr const char* OldVersion = "1400";      // its data needs all migrations
const std::string newBalance = "\x98\x06\x05";  // field 99: 5; unknown to this version

struct Upgrade : testing::Test {
  engine::MemoryFiles Files;
  PlayerData Data;

  std::optional<std::string> Version() { return Data.SimpleProperties.FindValueByKey(KeyVersion); }
};

TEST_F(Upgrade, DistinguishesNewInstallationsFromUpgrades) {
  const struct {
    const char* Stored;
    bool IsNewInstall, IsUpgraded;
  } cases[] = {{nullptr, true, false},
               {Constants::ClientVersion.data(), false, false},
               {"3000", false, true},
               {"4000", false, true}};  // a downgrade
  for (const auto& test : cases) {
    if (test.Stored) Data.SimpleProperties.UpdateOrCreateValueByKey(KeyVersion, test.Stored);
    Data.Upgrade.CheckVersionUpgrade();
    SCOPED_TRACE(test.Stored ? test.Stored : "no version");
    EXPECT_EQ(Version(), Constants::ClientVersion);
    EXPECT_EQ(Data.Upgrade.IsNewInstall, test.IsNewInstall);
    EXPECT_EQ(Data.Upgrade.IsUpgraded, test.IsUpgraded);
  }
}

TEST_F(Upgrade, MigratesDataOfOldVersions) {
  Data.SimpleProperties.UpdateOrCreateValueByKey(KeyVersion, OldVersion);
  Data.SimpleProperties.UpdateOrCreateValueByKey(KeyNumberOfLifes, "3");
  Data.SimpleProperties.UpdateOrCreateValueByKey("KeyAB_EGO", "1");
  Data.Once.CompleteKey(KeyTutorialStarChestOpen);
  Data.Inventory.SetItemAmount(InventoryItemType::PiggyBank, 9, true, false);
  Data.Database.ExecuteUpdate("create table TempInventory (a)");
  EventDAO events;
  constexpr int ineligibleEvent = 5, eligibleEvent = 6;
  for (const int id : {ineligibleEvent, eligibleEvent}) {
    EventEntity event{{id}};
    event.Eligible = id == eligibleEvent;
    events.CreateEntity(event);
  }
  Data.Upgrade.CheckVersionUpgrade();

  EXPECT_EQ(Data.Lives.GetNumberOfLives(), 3);
  EXPECT_TRUE(Data.Once.IsPermanentCompleted(KeyTutorialStarChestOpen));
  EXPECT_FALSE(Data.Once.KeyExists(KeyTutorialStarChestOpen));
  EXPECT_EQ(Data.Inventory.GetItemAmount(InventoryItemType::PiggyBank), 0);
  EXPECT_FALSE(events.FindByPrimaryKey(ineligibleEvent)) << "this version may support the event";
  EXPECT_TRUE(events.FindByPrimaryKey(eligibleEvent));
  for (StoredKey gone : {KeyNumberOfLifes, StoredKey("KeyAB_EGO")})
    EXPECT_FALSE(Data.SimpleProperties.KeyExists(gone)) << gone;
}

TEST_F(Upgrade, AdoptsBalancesThatTheOlderVersionDidNotKnow) {
  const std::string unknown = wire::Write(wire::InventoryMetaData{.hammer = 3}) + newBalance;
  Data.Inventory.SyncInventoryFromBackend({.UnknownFields = unknown}, true);
  EXPECT_EQ(Data.Inventory.UnknownBalances(), unknown);
  Data.Upgrade.CheckVersionUpgrade();
  EXPECT_EQ(Data.Inventory.GetItemAmount(InventoryItemType::Hammer), 3);
  EXPECT_EQ(Data.Inventory.UnknownBalances(), newBalance);
  Data.Inventory.Reset();
  EXPECT_EQ(Data.Inventory.UnknownBalances(), "");
}

TEST_F(Upgrade, IsRetriedAfterAFailure) {
  Data.SimpleProperties.UpdateOrCreateValueByKey(KeyVersion, OldVersion);
  Data.SimpleProperties.UpdateOrCreateValueByKey(KeyNumberOfLifes, "3");
  Data.Database.ExecuteUpdate("create view TempInventory as select 1");  // can't be dropped as a table
  EXPECT_THROW(Data.Upgrade.CheckVersionUpgrade(), SqliteException);
  EXPECT_EQ(Version(), OldVersion);
  EXPECT_EQ(Data.Lives.GetNumberOfLives(), 0);
  Data.Database.ExecuteUpdate("drop view TempInventory");
  Data.Upgrade.CheckVersionUpgrade();
  EXPECT_EQ(Data.Lives.GetNumberOfLives(), 3);
}

TEST(OldTables, GetTheirMissingColumns) {
  const support::TemporaryFolder folder;
  const std::filesystem::path file = folder.Path() / "game.db";
  {
    SqliteDatabase old(file);
    old.ExecuteUpdate(
        "create table InboxEntries (id INTEGER NOT NULL PRIMARY KEY AUTOINCREMENT, \"from\" TEXT)");
    old.ExecuteUpdate("insert into InboxEntries values (1, 'Ann')");
    old.ExecuteUpdate(
        "create table Leaderboard (id INTEGER NOT NULL PRIMARY KEY AUTOINCREMENT, facebookId, name, level, "
        "teamId, badge, score)");
    old.ExecuteUpdate("insert into Leaderboard values (1, 'a', 'Ann', 40, 1, '', 5)");
    old.ExecuteUpdate(
        "create table TeamLeaderboard (id INTEGER NOT NULL PRIMARY KEY AUTOINCREMENT, teamId, name, count, "
        "badge, score, orderId)");
    old.ExecuteUpdate("insert into TeamLeaderboard values (1, 7, 'Cats', 2, '', 5, 1)");
  }
  const PlayerData data(file);
  EXPECT_EQ(data.Inbox.GetCountByType(InboxDAO::ASK_LIVES_TYPE), 1);
  EXPECT_EQ(data.Inbox.GetAllEntries()[0].From, "Ann");
  EXPECT_EQ(data.Friends.GetLeaderBoardEntries()[0].Level, 40);
  EXPECT_EQ(data.Teams.GetLeaderBoardEntries(LeaderboardType::Global)[0].Name, "Cats");
}

}  // namespace
}  // namespace game
