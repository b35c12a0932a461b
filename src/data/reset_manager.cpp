#include "data/reset_manager.h"

#include <stdexcept>

#include "data/chest_helper.h"
#include "data/cloud_service.h"
#include "data/daily_bonus_helper.h"
#include "data/database_manager.h"
#include "data/facebook_leaderboard_dao.h"
#include "data/fast_properties_helper.h"
#include "data/inbox_dao.h"
#include "data/inventory_helper.h"
#include "data/keys.h"
#include "data/level_helper.h"
#include "data/life_status_helper.h"
#include "data/once_data_helper.h"
#include "data/paid_goods.h"
#include "data/players_leaderboard_dao.h"
#include "data/preference_keys.h"
#include "data/simple_db_property_dao.h"
#include "data/simple_sync_properties_dao.h"
#include "data/team_chest_dao.h"
#include "data/team_leaderboard_dao.h"
#include "data/transaction.h"
#include "data/user_id_helper.h"
#include "engine/files.h"
#include "shell/log_manager.h"

namespace game {
namespace {

// Deletes all copies of the database, such as damaged ones that were kept when they were repaired.
void DeleteDatabaseCopies() {
  engine::Files& files = engine::Files::Current();
  for (const std::string& name : files.List(files.DataFolder()))
    if (name.starts_with(DatabaseManager::DbName + std::string("."))) files.Remove(files.DataFolder() / name);
}

}  // namespace

void ResetManager::ResetAll() {
  LogManager::Debug(LogTags::ResetManager, "Removing all old data.");
  if (!InboxDAO::Instance()->SaveToFile(std::to_string(UserIdHelper::Instance()->UserId)))
    throw std::runtime_error("The inbox can't be saved.");
  Reset();
}

void ResetManager::Reset() {
  const int64_t userId = UserIdHelper::Instance()->UserId;
  Transaction changes(*DatabaseManager::Instance());
  FastPropertiesHelper::Instance()->Reset();
  InventoryHelper::Instance()->Reset();
  LifeStatusHelper::Instance()->ReInit();
  LevelHelper::Instance()->Reset();
  UserIdHelper::Instance()->Reset();
  OnceDataHelper::Instance()->Reset();
  FacebookLeaderboardDAO::Instance()->Reset();
  SimpleDbPropertyDao::Instance()->DeleteByKey(KeyGameFriendsCount);
  SimpleDbPropertyDao::Instance()->DeleteByKey(KeyConfirmedBalances);
  PaidGoods::Clear();
  ChestHelper::Instance()->Reset();
  InboxDAO::Instance()->Reset();
  DailyBonusHelper::Instance()->Reset();
  AccountDataDeleted(userId);
  // Deletes the backup before the commit. Otherwise, if the game were killed right after the commit, a repair
  // could restore this account's data.
  DatabaseManager::Instance()->DeleteBackup();
  changes.Commit();
}

// Keeps the guest accounts (see UserIdHelper): the server hasn't deleted them, and without their tokens, they
// would be lost.
void ResetManager::WipeAll() {
  UserIdHelper& player = *UserIdHelper::Instance();
  const std::vector<UserIdHelper::OldUser> guestAccounts = player.OldUsers();
  const std::string userId = std::to_string(player.UserId);
  Transaction changes(*DatabaseManager::Instance());
  Reset();
  TruncateTables();
  player.InitDeviceId();
  for (const auto& [level, id, token] : guestAccounts) player.AddOldUser(id, token, level);
  // Deletes the files before the commit. Otherwise, they would stay forever if the game were killed right
  // after the commit. If the disk is full, this also makes room for the commit.
  InboxDAO::Instance()->SaveToFile(userId);  // deletes the file, because the inbox is empty now
  DeleteDatabaseCopies();
  changes.Commit();
  PreferenceKeys::RemoveAll();
  CloudService::Instance()->ClearCloudData();
  Wiped();
  LogManager::Reset();
}

void ResetManager::TruncateTables() {
  PlayersLeaderboardDAO::Instance()->RemoveAll();
  TeamLeaderboardDAO::Instance()->RemoveAll();
  TeamChestDao::Instance()->RemoveAll();
  SimpleSyncPropertiesDAO::Instance()->RemoveAll();
  SimpleDbPropertyDao::Instance()->RemoveAll();
}

}  // namespace game
