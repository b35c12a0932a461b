#include "data/player_data.h"

#include "data/database_repair.h"
#include "shell/log_manager.h"

namespace game {
namespace {

// Stops the database from waiting until each change is on the disk, because that would delay the first frame.
SqliteDatabase& DisableSynchronous(SqliteDatabase& database) {
  database.SetSynchronous(false);
  return database;
}

}  // namespace

std::unique_ptr<PlayerData> PlayerData::Open(const std::filesystem::path& file) {
  RepairDatabase(file);
  return std::make_unique<PlayerData>(file);
}

// Opens the database, and commits the changes made by the constructors of the members. If the disk is full,
// the game can start without these changes, unless they include a new table or column. In that case, this
// constructor throws.
PlayerData::PlayerData(const std::filesystem::path& file)
    : Database(file), _openingTransaction(std::in_place, DisableSynchronous(Database)) {
  const auto readTableDefinitions = [this] { return Database.ExecuteQuery("select sql from sqlite_master"); };
  const DataTable definitionsBeforeCommit = readTableDefinitions();
  try {
    _openingTransaction->Commit();
    _openingTransaction.reset();
  } catch (const SqliteException& error) {
    LogManager::Error(LogTags::DatabaseManager, error.what());
    _openingTransaction.reset();
    if (readTableDefinitions() != definitionsBeforeCommit) throw;
  }
  Database.SetSynchronous(true);  // disabled until here by DisableSynchronous
}

}  // namespace game
