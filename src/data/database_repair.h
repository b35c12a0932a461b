// Mends a damaged database file.
#pragma once

#include <filesystem>

namespace game {

// Checks the whole file, before it is used. When something in it is damaged or cut off, all that can still be
// read moves to a new file, which takes its place; what is whole loses nothing. What can't be read comes from
// the copy, as it was then. The damaged file is kept beside it as "game.db.damaged", later ones as
// "game.db.damaged2" and so on. Throws SqliteException when another game has the file, or when there is no
// room for a new one.
void RepairDatabase(const std::filesystem::path& file);

// Where the copy of that database lies. It is made anew when the game is put away (see DatabaseManager).
std::filesystem::path CopyOfDatabase(const std::filesystem::path& file);

}  // namespace game
