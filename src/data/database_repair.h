// Recovers the player's data from a damaged database file and its backup.
#pragma once

#include <filesystem>

namespace game {

// Checks the whole file before it is used. If it is damaged, replaces it with a new file that contains all
// readable data, and the rest from the backup. The damaged file is kept as "game.db.damaged", later ones as
// "game.db.damaged2" and so on. Throws an exception if another instance of the game is using the file, or if
// there is no disk space for a new one.
void RepairDatabase(const std::filesystem::path& file);

// Returns the path of the backup that DatabaseManager::CreateDailyBackup makes.
std::filesystem::path BackupPath(const std::filesystem::path& file);

}  // namespace game
