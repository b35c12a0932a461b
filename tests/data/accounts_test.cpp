#include <gtest/gtest.h>

#include <set>

#include "analytics/event_sender.h"
#include "backend/backend_listener.h"
#include "data/cloud_service.h"
#include "data/keys.h"
#include "data/player_data.h"
#include "data/preference_keys.h"
#include "data/transaction.h"
#include "engine/files.h"
#include "engine/loop.h"
#include "engine/preferences.h"
#include "shell/log_manager.h"
#include "shell/tessary_native_tools.h"

namespace game {
namespace {

struct Accounts : testing::Test {
  engine::MemoryFiles Files;
  engine::Loop Loop;
  PlayerData Data;
  UserIdHelper& User = Data.User;

  void LogIn(int64_t id, std::string token, std::string facebookId = "") {
    User.UserId = id;
    User.Token = token;
    User.FacebookId = facebookId;
    User.WriteToDb();
  }
  // Returns the names of all tables in the database.
  std::vector<std::string> Tables() {
    std::vector<std::string> names;
    for (const DataRow& row : Data.Database.ExecuteQuery(
             "select name from sqlite_master where type = 'table' and name not like 'sqlite_%'"))
      names.push_back(*row[0].AsText());
    return names;
  }
  // Adds a row to each table, with a 7 in each column.
  void FillTables() {
    for (const std::string& table : Tables()) {
      const DataTable sevens =
          Data.Database.ExecuteQuery("select group_concat(7) from pragma_table_info(?)", {table});
      Data.Database.ExecuteUpdate("insert into " + table + " values (" + *sevens[0][0].AsText() + ")");
    }
  }
  std::set<std::string> TablesWithData() {
    std::set<std::string> found;
    for (const std::string& table : Tables())
      if (!Data.Database.ExecuteQuery("select 1 from " + table).empty()) found.insert(table);
    return found;
  }
};

TEST_F(Accounts, RestoreTheGuestAccountAfterAFacebookLogout) {
  constexpr int64_t guest = 11;
  LogIn(guest, "guest");
  Data.Inbox.AddEntry("Ann", "1", 1, InboxDAO::ASK_LIVES_TYPE);
  User.UpdateUserTeam(5, "Cats", 20);
  Data.Settings.SetMusicEnabled(true);
  Data.Once.CompleteKey(KeyUserEnteredMap);
  Data.Once.PermanentCompleteKey("ab_x");
  const std::string device = User.DeviceId;
  int64_t reset = 0;
  Data.Resets.AccountDataDeleted.Subscribe([&](int64_t id) { reset = id; });

  User.SaveCurrentUserIdAndToken();
  Data.Resets.ResetAll();
  EXPECT_EQ(reset, guest);
  EXPECT_EQ(User.UserId, 0);
  EXPECT_EQ(User.TeamId(), 0);
  EXPECT_EQ(User.TeamMemberCount(), 20) << "only the next team may change the number";
  EXPECT_NE(User.DeviceId, device);
  EXPECT_EQ(Data.Inbox.GetCount(), 0);
  EXPECT_FALSE(Data.Once.IsCompleted(KeyUserEnteredMap));
  EXPECT_TRUE(Data.Once.IsPermanentCompleted("ab_x"));
  EXPECT_TRUE(Data.Settings.IsMusicEnabled());

  LogIn(22, "facebook", "fb22");
  Data.Resets.ResetAll();
  User.LoadOldUser();
  EXPECT_EQ(User.UserId, guest);
  EXPECT_EQ(User.Token, "guest");
  EXPECT_FALSE(User.IsConnectedToFb());
  EXPECT_EQ(Data.Inbox.GetCount(), 1);
  EXPECT_EQ(User.OldUserId(), 0);
}

TEST_F(Accounts, KeepTheirInboxIfItCantBeSaved) {
  Data.Inbox.AddEntry("Ann", "1", 1, 0);
  Files.IsFull = true;
  EXPECT_THROW(Data.Resets.ResetAll(), std::runtime_error);
  EXPECT_EQ(Data.Inbox.GetCount(), 1);
}

TEST_F(Accounts, LoseUnlimitedLivesWhenReset) {
  Data.Inventory.SetInitialValues();
  Data.Lives.UseLife();
  Data.Lives.AddUnlimitedLife(1);
  Data.Resets.Reset();
  EXPECT_EQ(Data.Lives.GetUnlimitedLifeTime(), 0);
  Data.Inventory.SetInitialValues();
  EXPECT_EQ(Data.Lives.GetNumberOfLives(), Data.Inventory.DefaultUserLife);
}

// Each new table must be emptied by ResetManager, or be listed here. TeamChestEventManager empties TeamChest,
// and the rankings are the same for all accounts.
TEST_F(Accounts, LeaveNoDataBehind) {
  FillTables();
  Data.Resets.Reset();
  EXPECT_EQ(TablesWithData(),
            (std::set<std::string>{"PlayersLeaderboard", "TeamChest", "TeamLeaderboard",
                                   "completed_transactions", "simple_properties", "simple_sync_properties"}));

  engine::Preferences::Current().SetInt(PreferenceKeys::ENVIRONMENT, 1);
  engine::Preferences::Current().SetInt("CrownRush", 1);
  Data.Resets.WipeAll();
  EXPECT_EQ(Data.SimpleProperties.FindValueByKey(KeyDeviceId), User.DeviceId);
  Data.SimpleProperties.DeleteByKey(KeyDeviceId);
  EXPECT_EQ(TablesWithData(), std::set<std::string>{"completed_transactions"});
  EXPECT_FALSE(engine::Preferences::Current().HasKey(PreferenceKeys::ENVIRONMENT));
  EXPECT_TRUE(engine::Preferences::Current().HasKey("CrownRush"));
}

TEST_F(Accounts, SurviveAWipeIfTheyAreGuestAccounts) {
  User.AddOldUser(11, "guest", 200);
  User.AddOldUser(12, "sister", 30);
  LogIn(22, "deleted", "fb22");
  Data.Resets.WipeAll();
  User.LoadOldUser();
  EXPECT_EQ(User.Token, "guest");
  EXPECT_EQ(User.OldUserToken(), "sister");
}

struct Cloud : Accounts, EditorTessaryNativeTools {
  // A backup of the guest account 11 and the Facebook account 22, each with its token. "fb" means that the
  // player was using the Facebook account. "fb22" is their id on Facebook.
  static constexpr const char* FullBackup = "fb:11:guest:22:token:fb22";
  static constexpr const char* BackupAfterLogout = ":11:guest:22:token:fb22";

  std::string Stored;
  std::function<void(std::string)> SendBackup;
  CloudService& Service = Data.Cloud;
  int Pings = 0;

  Cloud() {
    Service.PingRequested.Subscribe([this] { ++Pings; });
  }
  void ReadDataFromCloud(std::string_view, std::function<void(std::string)> onRead) override {
    SendBackup = std::move(onRead);
  }
  void WriteDataToCloud(std::string_view, std::string_view value) override { Stored = value; }
};

TEST_F(Cloud, RestoresTheAccountsOfANewInstallation) {
  Service.StartCloudService();
  EXPECT_FALSE(Service.IsCloudServiceReady());
  SendBackup(FullBackup);
  EXPECT_TRUE(Service.IsCloudServiceReady());
  EXPECT_EQ(Pings, 1);
  EXPECT_EQ(Service.ActiveCloudUser(), (CloudUser{22, "token", "fb22"}));
  EXPECT_EQ(User.OldUserId(), 11);
  EXPECT_EQ(User.OldUserToken(), "guest");

  LogIn(22, "token", "fb22");
  Service.UpdateCloudData();
  EXPECT_EQ(Stored, FullBackup);
  {
    Transaction undone(Data.Database);
    User.LoadOldUser();
  }
  EXPECT_EQ(Service.ActiveCloudUser().UserId, 22) << "a logout that isn't stored must have no effect";
  User.LoadOldUser();
  Service.UpdateCloudData();
  EXPECT_EQ(Stored, BackupAfterLogout);
  EXPECT_EQ(Service.ActiveCloudUser().UserId, 11);
}

TEST_F(Cloud, WaitsForABackupForFiveSeconds) {
  Service.StartCloudService();
  int frames = 0;
  for (; frames < 10 * 60 && !Service.IsCloudServiceReady(); ++frames) Loop.Step();
  EXPECT_NEAR(frames, 5 * 60, 5);
  SendBackup(FullBackup);
  EXPECT_TRUE(Service.ActiveCloudUser().IsValid()) << "a late backup must still be read";
  Service.StartCloudService();
  EXPECT_TRUE(Service.IsCloudServiceReady()) << "the start scene opens again after a wipe";
}

TEST_F(Cloud, ReadsABackupWithoutAFacebookAccount) {
  Service.StartCloudService();
  SendBackup(":11:guest");
  EXPECT_EQ(Service.ActiveCloudUser(), (CloudUser{11, "guest", ""}));
}

TEST_F(Cloud, ForgetsAnAccountThatTheServerHasDeleted) {
  Service.StartCloudService();
  SendBackup(FullBackup);
  Data.Resets.WipeAll();
  EXPECT_FALSE(Service.ActiveCloudUser().IsValid()) << "the next login would cause another wipe";
}

TEST_F(Cloud, ReportsABackupThatIsNotNeeded) {
  const BackendListener listener;
  LogIn(7, "token");
  Service.StartCloudService();
  SendBackup(":7:token");
  EventSender::Dispose();
  const auto events = EventSender::CachedEvents();
  ASSERT_EQ(events.size(), 1u);
  EXPECT_EQ(events[0].n, "CloudBackup");
  EXPECT_EQ(events[0].st1, "7") << "the event must name the current account";
}

TEST_F(Cloud, LogsNoTokens) {
  LogManager::Enabled = true;
  Service.StartCloudService();
  SendBackup("fb:11:SECRET:22:SECRET:fb22");
  LogIn(22, "SECRET", "fb22");
  User.SaveCurrentUserIdAndToken();
  Service.UpdateCloudData();
  User.LoadOldUser();
  LogManager::Quit();
  LogManager::Enabled = false;
  const auto log = Files.Read(Files.DataFolder() / "lumo.log");
  ASSERT_TRUE(log);
  EXPECT_NE(log->find("Id 22"), log->npos) << "the log must contain the accounts";
  EXPECT_EQ(log->find("SECRET"), log->npos);
}

}  // namespace
}  // namespace game
