// All stored data of the player.
#pragma once

#include <filesystem>
#include <memory>
#include <optional>

#include "data/chest_helper.h"
#include "data/cloud_service.h"
#include "data/daily_bonus_helper.h"
#include "data/database_manager.h"
#include "data/facebook_leaderboard_dao.h"
#include "data/fast_properties_helper.h"
#include "data/inbox_dao.h"
#include "data/inventory_helper.h"
#include "data/level_helper.h"
#include "data/life_status_helper.h"
#include "data/once_data_helper.h"
#include "data/players_leaderboard_dao.h"
#include "data/reset_manager.h"
#include "data/server_info_data_helper.h"
#include "data/simple_db_property_dao.h"
#include "data/simple_sync_properties_dao.h"
#include "data/team_chest_dao.h"
#include "data/team_leaderboard_dao.h"
#include "data/transaction.h"
#include "data/transactions_completed.h"
#include "data/user_id_helper.h"
#include "data/user_settings.h"
#include "data/version_upgrade.h"

namespace game {

// The open database and most of the classes that read it. The rest of the game accesses them through
// Instance(). Tests create their own, in memory:
//   PlayerData data;
//   data.Levels.SaveOrUpdateLevel(1, 1000, 3);
class PlayerData {
 public:
  // Opens the player's file for one run of the game. A damaged file is repaired first (see
  // database_repair.h). Throws SqliteException if the file can't be opened or created.
  static std::unique_ptr<PlayerData> Open(const std::filesystem::path& file);
  // Opens the file without repairing it. If `file` is an empty path, the data is kept in memory.
  explicit PlayerData(const std::filesystem::path& file = {});

  DatabaseManager Database;

 private:
  // Groups the changes that the constructors of the members below make, so that they are written to the disk
  // together.
  std::optional<Transaction> _openingTransaction;

 public:
  SimpleDbPropertyDao SimpleProperties;
  SimpleSyncPropertiesDAO SyncProperties;
  OnceDataHelper Once;
  FastPropertiesHelper FastProperties;
  InventoryHelper Inventory;
  LevelHelper Levels;
  LifeStatusHelper Lives;
  InboxDAO Inbox;
  FacebookLeaderboardDAO Friends;
  PlayersLeaderboardDAO Players;
  TeamLeaderboardDAO Teams;
  TeamChestDao TeamChest;
  TransactionsCompleted Purchases;
  UserIdHelper User;
  CloudService Cloud;
  UserSettings Settings;
  ServerInfoDataHelper ServerInfo;
  ChestHelper Chests;
  DailyBonusHelper DailyBonus;
  ResetManager Resets;
  VersionUpgrade Upgrade;
};

}  // namespace game
