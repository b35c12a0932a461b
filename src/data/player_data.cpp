#include "data/player_data.h"

#include "engine/guard.h"
#include "shell/log_manager.h"

namespace game {
namespace {

// The journal has to go, too: what it holds would be written into the new file.
void SetAside(const std::filesystem::path& file) {
  std::error_code ignored;
  for (const char* part : {"", "-wal", "-shm"})
    std::filesystem::rename(file.string() + part, file.string() + ".damaged" + part, ignored);
}

}  // namespace

std::unique_ptr<PlayerData> PlayerData::Open(const std::filesystem::path& file) {
  try {
    return std::make_unique<PlayerData>(file);
  } catch (const SqliteException& error) {
    if (!error.IsDamage()) throw;
    LogManager::Error(LogTags::DatabaseManager, error.what());
  }
  SetAside(file);
  return std::make_unique<PlayerData>(file);
}

// On a full disk the game still starts, with all that was stored before.
PlayerData::PlayerData(const std::filesystem::path& file)
    : Database(file), _opening(std::in_place, Database) {
  engine::Guarded("PlayerData", [this] { _opening->Commit(); });
  _opening.reset();
}

}  // namespace game
