// The database with everything that the player owns.
#pragma once

#include "data/sqlite_database.h"
#include "engine/per_run.h"

namespace game {

// The player's database, owned by PlayerData. The game closes the file when it goes to the background; the
// next query or change opens it again.
class DatabaseManager : public SqliteDatabase, public engine::RunService<DatabaseManager> {
 public:
  // File name in the player's folder.
  static constexpr const char* DbName = "game.db";

  // Opens the file. If it doesn't exist, it is created as a copy of the database shipped with the game. If
  // `file` is an empty path, the data is kept in memory.
  explicit DatabaseManager(const std::filesystem::path& file = {});

  // Backs up the file, so that RepairDatabase can restore lost data. Does nothing if this run has made a
  // backup within the last day.
  void CreateDailyBackup();
  // Deletes the backup, so that a repair doesn't restore data that was deleted on purpose, such as the data
  // of another account.
  void DeleteBackup();

 private:
  const std::filesystem::path _backupFile;
  double _nextBackupAt = 0;  // when the next backup is due, in seconds since the start
};

}  // namespace game
