#include "data/player_data.h"

#include "data/database_repair.h"
#include "shell/log_manager.h"

namespace game {
namespace {

// The first picture would wait for it, too.
SqliteDatabase& WithoutWaiting(SqliteDatabase& database) {
  database.WaitForDisk(false);
  return database;
}

}  // namespace

std::unique_ptr<PlayerData> PlayerData::Open(const std::filesystem::path& file) {
  RepairDatabase(file);
  return std::make_unique<PlayerData>(file);
}

// On a full disk the game still starts, with all that was stored before; but not without a table.
PlayerData::PlayerData(const std::filesystem::path& file)
    : Database(file), _opening(std::in_place, WithoutWaiting(Database)) {
  const auto tables = [this] { return Database.ExecuteQuery("select sql from sqlite_master"); };
  const DataTable needed = tables();
  try {
    _opening->Commit();
    _opening.reset();
  } catch (const SqliteException& error) {
    LogManager::Error(LogTags::DatabaseManager, error.what());
    _opening.reset();
    if (tables() != needed) throw;
  }
  Database.WaitForDisk(true);
}

}  // namespace game
