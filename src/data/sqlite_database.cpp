#include "data/sqlite_database.h"

#include <sqlite3.h>

#include <cmath>
#include <fstream>
#include <memory>

#include "data/transaction.h"
#include "engine/guard.h"
#include "shell/log_manager.h"

namespace game {
namespace fs = std::filesystem;
namespace {

struct Finalize {
  void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
};
using Statement = std::unique_ptr<sqlite3_stmt, Finalize>;

void Bind(sqlite3_stmt* statement, int index, const DbValue& value) {
  if (const auto* number = std::get_if<int64_t>(&value.Variant())) {
    sqlite3_bind_int64(statement, index, *number);
  } else if (const auto* fraction = std::get_if<double>(&value.Variant())) {
    sqlite3_bind_double(statement, index, std::round(*fraction * 10000) / 10000);
  } else if (const auto* text = std::get_if<std::string>(&value.Variant())) {
    // SQLite needn't copy the string, because it exists until the statement has run.
    sqlite3_bind_text64(statement, index, text->data(), text->size(), SQLITE_STATIC, SQLITE_UTF8);
  }
}

DbValue ReadColumn(sqlite3_stmt* statement, int column) {
  switch (sqlite3_column_type(statement, column)) {
    case SQLITE_INTEGER:
      return sqlite3_column_int64(statement, column);
    case SQLITE_FLOAT:
      return sqlite3_column_double(statement, column);
    case SQLITE_NULL:
      return {};
    default:
      const auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement, column));
      return std::string(bytes ? bytes : "", size_t(sqlite3_column_bytes(statement, column)));
  }
}

DataRow ReadRow(sqlite3_stmt* statement) {
  DataRow row;
  const int columns = sqlite3_column_count(statement);
  row.reserve(size_t(columns));
  for (int column = 0; column < columns; ++column) row.push_back(ReadColumn(statement, column));
  return row;
}

bool HasTables(const fs::path& file) {
  constexpr uintmax_t onePage = 4096;
  std::error_code missing;
  const uintmax_t size = fs::file_size(file, missing);
  return !missing && size > onePage;
}

}  // namespace

SqliteException::SqliteException(int errorCode, std::string_view text)
    : std::runtime_error(std::string(text) + "(ErrorCode:" + std::to_string(errorCode) + ")"),
      ErrorCode(errorCode) {}

bool SqliteException::IsCorruption() const {
  const int kind = ErrorCode & 0xff;
  return kind == SQLITE_NOTADB || kind == SQLITE_CORRUPT;
}

bool SqliteException::IsInUse() const { return (ErrorCode & 0xff) == SQLITE_BUSY; }

SqliteDatabase::SqliteDatabase(fs::path file) : _file(std::move(file)) { Open(); }

void SqliteDatabase::CloseConnection::operator()(sqlite3* connection) const { sqlite3_close(connection); }

void SqliteDatabase::Close() {
  if (!_file.empty()) _connection.reset();  // a database in memory would be lost
}

bool SqliteDatabase::Reopen() {
  constexpr int timeout = 0;  // doesn't wait for another instance to close the file
  try {
    if (!_connection) Open(timeout);
    return true;
  } catch (const SqliteException& error) {
    LogManager::Error(LogTags::DatabaseManager, error.what());
    const bool isFree = !error.IsInUse();
    return isFree;  // after any other error, the next statement tries to open the file again
  }
}

// Opens the file with an exclusive lock, so that no other instance of the game can change it. The lock also
// lets SQLite work without a shared-memory file, which it couldn't create on a full disk.
void SqliteDatabase::Open(int timeout) {
  _isNew = !_file.empty() && !HasTables(_file);
  _isSynchronous = true;
  sqlite3* opened = nullptr;
  int result = sqlite3_open_v2(_file.empty() ? ":memory:" : _file.c_str(), &opened,
                               SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX, nullptr);
  std::unique_ptr<sqlite3, CloseConnection> connection(opened);
  if (result == SQLITE_OK && !_file.empty()) {
    sqlite3_busy_timeout(opened, timeout);
    result = SetUpFile(*opened);
  }
  if (result != SQLITE_OK) throw SqliteException(result, "Could not open database file: " + _file.string());
  sqlite3_extended_result_codes(opened, 1);
  _connection = std::move(connection);
  CacheInvalidated();
}

// Returns SQLite's result code.
int SqliteDatabase::SetUpFile(sqlite3& connection) const {
  // Makes the file private before the first change, because SQLite gives the journal files the same
  // permissions.
  std::error_code ignored;
  fs::permissions(_file, fs::perms::owner_read | fs::perms::owner_write, ignored);
  std::string settings = "pragma locking_mode = exclusive;";
  // Setting the journal mode writes to a new file. That needn't wait for the disk (see CheckpointNewFile).
  if (_isNew) settings += "pragma synchronous = off;";
  settings += "pragma journal_mode = wal; pragma synchronous = full";
  return sqlite3_exec(&connection, settings.c_str(), nullptr, nullptr, nullptr);
}

sqlite3_stmt* SqliteDatabase::Prepare(std::string_view sql) {
  if (!_connection) Open();
  sqlite3_stmt* statement = nullptr;
  const int result = sqlite3_prepare_v2(_connection.get(), sql.data(), int(sql.size()), &statement, nullptr);
  if (result != SQLITE_OK) ThrowError(result, sql);
  return statement;
}

DataTable SqliteDatabase::ExecuteQuery(std::string_view sql, std::span<const DbValue> parameters) {
  const Statement statement(Prepare(sql));
  int index = 0;
  for (const DbValue& parameter : parameters) Bind(statement.get(), ++index, parameter);

  DataTable table;
  int step;
  while ((step = sqlite3_step(statement.get())) == SQLITE_ROW) table.push_back(ReadRow(statement.get()));
  if (step != SQLITE_DONE) ThrowError(step, sql);
  return table;
}

void SqliteDatabase::ThrowError(int errorCode, std::string_view sql) {
  const std::string message = sqlite3_errmsg(_connection.get());
  if ((errorCode & 0xff) == SQLITE_FULL) DiskFull();
  throw SqliteException(errorCode, message + " FullQuery=|" + std::string(sql) + "|");
}

void SqliteDatabase::CopyTo(const fs::path& file) {
  const fs::path unfinished = file.string() + ".new";
  std::error_code ignored;
  std::ofstream(unfinished, std::ios::trunc).close();
  fs::permissions(unfinished, fs::perms::owner_read | fs::perms::owner_write, ignored);
  ExecuteUpdate("vacuum into ?", {unfinished.string()});
  fs::rename(unfinished, file, ignored);  // if this fails, the older copy stays
}

bool SqliteDatabase::HasLostTransaction() const {
  return _openTransaction && (!_connection || sqlite3_get_autocommit(_connection.get()));
}

// Throws if earlier changes of the open transaction have been lost. Without this check, later changes would
// be stored without the earlier ones.
int SqliteDatabase::ExecuteUpdate(std::string_view sql, std::span<const DbValue> parameters) {
  if (HasLostTransaction())
    throw SqliteException(SQLITE_ABORT_ROLLBACK, "An earlier change in this transaction was not stored.");
  ExecuteQuery(sql, parameters);
  const int changes = sqlite3_changes(_connection.get());
  CheckpointNewFile();
  return changes;
}

void SqliteDatabase::AfterCommit(std::function<void()> action) {
  if (_openTransaction)
    _openTransaction->_afterCommit.push_back(std::move(action));
  else
    action();
}

void SqliteDatabase::SetSynchronous(bool isSynchronous) {
  _isSynchronous = isSynchronous;
  ExecuteQuery(isSynchronous ? "pragma synchronous = full" : "pragma synchronous = off");
}

// Makes sure that a new database file is on the disk after its first change, by copying the journal into it.
// Otherwise, a power cut could destroy the file, and the journal alone would be useless.
void SqliteDatabase::CheckpointNewFile() {
  if (!_isNew || !_isSynchronous || !sqlite3_get_autocommit(_connection.get())) return;
  _isNew = sqlite3_wal_checkpoint_v2(_connection.get(), nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr,
                                     nullptr) != SQLITE_OK;
}

int64_t SqliteDatabase::LastInsertedId() const { return sqlite3_last_insert_rowid(_connection.get()); }

// With "normal", SQLite only adds changes to its journal. After a power cut, the newest ones may be missing,
// but the file is never damaged.
JointDiskWait::JointDiskWait(SqliteDatabase& database) : _database(database) {
  sqlite3* connection = _database._connection.get();
  if (!connection) return;
  const char* sql = "pragma synchronous = normal";  // fails inside a Transaction
  if (sqlite3_exec(connection, sql, nullptr, nullptr, nullptr) == SQLITE_OK)
    _changesBefore = sqlite3_total_changes(connection);
}

JointDiskWait::~JointDiskWait() {
  sqlite3* connection = _database._connection.get();
  if (!_changesBefore || !connection) return;  // closing the file has waited for the disk
  engine::RunGuarded("JointDiskWait", [&] {
    _database.ExecuteQuery("pragma synchronous = full");
    if (sqlite3_total_changes(connection) == *_changesBefore) return;
    sqlite3_file* journal = nullptr;
    sqlite3_file_control(connection, nullptr, SQLITE_FCNTL_JOURNAL_POINTER, &journal);
    const bool isInMemory = !journal || !journal->pMethods;
    if (isInMemory) return;
    const int result = journal->pMethods->xSync(journal, SQLITE_SYNC_NORMAL);
    if (result == SQLITE_OK) return;
    // After a power cut, SQLite ignores all changes behind a gap in the journal. Closing the file copies the
    // changes into it and deletes the journal. The next change would reopen the file, and that reloads cached
    // values, which could undo the change before it is stored. So the file is reopened here.
    _database.Close();
    _database.Reopen();
    throw SqliteException(result, "Changes may not be on the disk yet.");
  });
}

}  // namespace game
