// Mends a damaged database file.
#pragma once

#include <filesystem>

namespace game {

// Checks the whole file, before it is used. When something in it is damaged, all that can still be read moves
// to a new file, which takes its place: tables lose no more than their damaged pages, and what is whole loses
// nothing. The damaged file is kept beside it as "game.db.damaged", later ones as "game.db.damaged2" and so
// on. Throws SqliteException when another game has the file, or when there is no room for a new one.
void RepairDatabase(const std::filesystem::path& file);

}  // namespace game
