// Connection to an SQLite file.
#pragma once

#include <filesystem>
#include <functional>
#include <initializer_list>
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

#include "data/db_value.h"
#include "engine/signal.h"

struct sqlite3;
struct sqlite3_stmt;

namespace game {

class Transaction;

// Thrown when a statement fails or a file can't be opened. The message never contains stored values.
class SqliteException : public std::runtime_error {
 public:
  SqliteException(int errorCode, std::string_view text);
  // SQLite's result code. Contains the extended code if there is one.
  int ErrorCode;
  // Whether the file is damaged, or isn't a database.
  bool IsCorruption() const;
  // Whether another program is using the file.
  bool IsInUse() const;
};

// Connection to an SQLite database. Runs one statement at a time, on the main thread. Pass all values as
// parameters ("?"), never as part of the SQL text. Changes are on the disk when the call returns, or when
// their Transaction has been committed, except during a JointDiskWait.
class SqliteDatabase {
 public:
  // Creates the file if it doesn't exist. Only its owner can read it. If `file` is an empty path, the data is
  // kept in memory.
  explicit SqliteDatabase(std::filesystem::path file = {});

  // Runs a statement and returns its rows. Throws SqliteException on failure.
  DataTable ExecuteQuery(std::string_view sql, std::span<const DbValue> parameters);
  DataTable ExecuteQuery(std::string_view sql, std::initializer_list<DbValue> parameters = {}) {
    return ExecuteQuery(sql, std::span(parameters.begin(), parameters.size()));
  }
  // Runs a statement that changes data, and returns the number of changed rows. Throws SqliteException on
  // failure.
  int ExecuteUpdate(std::string_view sql, std::span<const DbValue> parameters);
  int ExecuteUpdate(std::string_view sql, std::initializer_list<DbValue> parameters = {}) {
    return ExecuteUpdate(sql, std::span(parameters.begin(), parameters.size()));
  }
  // Calls `action` as soon as all changes made so far are stored: when the open transaction is committed, or
  // now if there is none. If the changes are undone, destroys `action` without calling it. Report changes in
  // this way, so that a change that can't be stored isn't reported, and one that is retried is reported once.
  void AfterCommit(std::function<void()> action);
  // Sets whether each change waits until it is safely on the disk. If not, a power cut can destroy the data,
  // but a crash of the game can't. Disable this only for data that would be recreated.
  void SetSynchronous(bool isSynchronous);
  int64_t LastInsertedId() const;

  // Closes the file when the game goes to the background, so that another instance of the game can use it.
  // The next statement reopens it.
  void Close();
  // Reopens the file when the player returns. Returns false if another instance of the game is using it.
  bool Reopen();

  // Writes a copy of the database to a temporary file, and then renames it to `file`, replacing an older
  // copy. Throws SqliteException if writing fails. If only renaming fails, the older copy stays, and nothing
  // is thrown.
  void CopyTo(const std::filesystem::path& file);

  // Raised when a change fails because the disk is full.
  engine::Signal<> DiskFull;
  // Raised when cached values have to be read again. This is the case after a rollback, and after reopening
  // the file, because another instance of the game may have changed it.
  engine::Signal<> CacheInvalidated;

 private:
  friend Transaction;
  friend class JointDiskWait;
  // Whether changes in an open transaction have been lost, because the disk was full or the file was closed.
  bool HasLostTransaction() const;
  // Opens the file. If another instance of the game is using it, waits up to `timeout` milliseconds.
  void Open(int timeout = 1000);
  int SetUpFile(sqlite3& connection) const;
  void CheckpointNewFile();
  sqlite3_stmt* Prepare(std::string_view sql);
  [[noreturn]] void ThrowError(int errorCode, std::string_view sql);

  struct CloseConnection {
    void operator()(sqlite3* connection) const;
  };
  const std::filesystem::path _file;
  std::unique_ptr<sqlite3, CloseConnection> _connection;
  Transaction* _openTransaction = nullptr;  // the innermost one
  bool _isSynchronous = true;               // see SetSynchronous
  bool _isNew = false;                      // until the new file has safely reached the disk
};

// While this object exists, changes don't wait until they are on the disk. Its destructor waits once for all
// of them, because each wait takes a phone longer than a frame. Until then, a power cut can undo them, so
// don't confirm a purchase to the store, for example. HTTP requests are safe, because they are sent in the
// next frame. Unlike in a Transaction, each change is stored on its own, even if another one fails. If it
// begins inside a Transaction or while the file is closed, it has no effect, and changes wait as usual.
class JointDiskWait {
 public:
  explicit JointDiskWait(SqliteDatabase& database);
  ~JointDiskWait();
  JointDiskWait(const JointDiskWait&) = delete;
  JointDiskWait& operator=(const JointDiskWait&) = delete;

 private:
  SqliteDatabase& _database;
  std::optional<int> _changesBefore;  // empty if this object has no effect
};

}  // namespace game
