#include "data/database_manager.h"

#include "data/database_repair.h"
#include "engine/assets.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "shell/log_manager.h"

namespace game {
namespace {

const std::filesystem::path& InstallPackagedDatabase(const std::filesystem::path& file) {
  if (file.empty() || std::filesystem::exists(file)) return file;
  if (const auto packaged = engine::ReadAsset(DatabaseManager::DbName))
    engine::Files::Current().Write(file, *packaged, engine::FileAccess::OwnerOnly);
  return file;
}

}  // namespace

DatabaseManager::DatabaseManager(const std::filesystem::path& file)
    : SqliteDatabase(InstallPackagedDatabase(file)), _backupFile(file.empty() ? file : BackupPath(file)) {
  LogManager::Debug(LogTags::DatabaseManager, "DB is ready.");
}

void DatabaseManager::CreateDailyBackup() {
  const double now = engine::Clock::Current().SecondsSinceStart();
  if (_backupFile.empty() || now < _nextBackupAt) return;
  _nextBackupAt = now + 86400;
  try {
    CopyTo(_backupFile);
  } catch (const SqliteException& error) {
    LogManager::Warning(LogTags::DatabaseManager, error.what());
  }
}

void DatabaseManager::DeleteBackup() {
  _nextBackupAt = 0;
  std::error_code ignored;
  if (!_backupFile.empty()) std::filesystem::remove(_backupFile, ignored);
}

}  // namespace game
