#include "data/database_manager.h"

#include "engine/assets.h"
#include "engine/files.h"
#include "shell/log_manager.h"

namespace game {
namespace {

const std::filesystem::path& Prepared(const std::filesystem::path& file) {
  if (file.empty() || std::filesystem::exists(file)) return file;
  if (const auto packaged = engine::ReadAsset(DatabaseManager::DbName))
    engine::Files::Current().Write(file, *packaged, engine::FileAccess::OwnerOnly);
  return file;
}

}  // namespace

DatabaseManager::DatabaseManager(const std::filesystem::path& file) : SqliteDatabase(Prepared(file)) {
  LogManager::Debug(LogTags::DatabaseManager, "DB is ready.");
}

}  // namespace game
