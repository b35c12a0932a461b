#include "data/database_manager.h"

#include "data/database_repair.h"
#include "engine/assets.h"
#include "engine/clock.h"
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

DatabaseManager::DatabaseManager(const std::filesystem::path& file)
    : SqliteDatabase(Prepared(file)), _copy(file.empty() ? file : CopyOfDatabase(file)) {
  LogManager::Debug(LogTags::DatabaseManager, "DB is ready.");
}

void DatabaseManager::KeepCopy() {
  const double now = engine::Clock::Current().SinceStart();
  if (_copy.empty() || now < _copyFrom) return;
  _copyFrom = now + 86400;
  try {
    CopyTo(_copy);
  } catch (const SqliteException& error) {
    LogManager::Warning(LogTags::DatabaseManager, error.what());
  }
}

void DatabaseManager::ForgetCopy() {
  _copyFrom = 0;
  std::error_code ignored;
  if (!_copy.empty()) std::filesystem::remove(_copy, ignored);
}

}  // namespace game
