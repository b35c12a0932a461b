// The one database that holds everything a player owns.
#pragma once

#include "data/sqlite_database.h"
#include "engine/per_run.h"

namespace game {

// Owned by PlayerData. The game closes it while it is away; whatever reads or writes next opens it again.
class DatabaseManager : public SqliteDatabase, public engine::RunService<DatabaseManager> {
 public:
  // The name of its file in the player's folder.
  static constexpr const char* DbName = "game.db";

  // Opens the file. A missing one begins as a copy of the database that ships with the game, or empty when
  // there is none. Without a file, all is kept in memory.
  explicit DatabaseManager(const std::filesystem::path& file = {});

  // Keeps a copy of the file, from which RepairDatabase takes what a damaged one has lost. Once a day, and
  // anew for each account: another one's data would be worse than none.
  void KeepCopy();
  void ForgetCopy();

 private:
  const std::filesystem::path _copy;
  double _copyFrom = 0;  // the time since the start from which there is to be a new one
};

}  // namespace game
