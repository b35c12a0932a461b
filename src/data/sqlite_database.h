// The connection to an SQLite file.
#pragma once

#include <filesystem>
#include <initializer_list>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

#include "data/db_value.h"
#include "engine/signal.h"

struct sqlite3;
struct sqlite3_stmt;

namespace game {

// A statement that failed, or a file that can't be opened. Never holds a stored value.
class SqliteException : public std::runtime_error {
 public:
  SqliteException(int errorCode, std::string_view text);
  // The code of the SQLite library, extended where there is one.
  int ErrorCode;
  // Whether the file is damaged, or no database at all.
  bool IsDamage() const;
  // Whether another program has the file.
  bool IsInUse() const;
};

// Runs one statement at a time, on the main thread. Every value is a bound parameter ("?"), never a part of
// the statement's text. A change is on the disk when the call returns, or when its Transaction is committed.
class SqliteDatabase {
 public:
  // The file is made when it is missing; only its owner can read it. Without a file, all is kept in memory.
  explicit SqliteDatabase(std::filesystem::path file = {});

  // Runs a statement and gives its rows. Throws SqliteException.
  DataTable ExecuteQuery(std::string_view sql, std::span<const DbValue> parameters);
  DataTable ExecuteQuery(std::string_view sql, std::initializer_list<DbValue> parameters = {}) {
    return ExecuteQuery(sql, std::span(parameters.begin(), parameters.size()));
  }
  // Runs a statement that changes something and tells how many rows it changed. Throws SqliteException.
  int ExecuteUpdate(std::string_view sql, std::span<const DbValue> parameters);
  int ExecuteUpdate(std::string_view sql, std::initializer_list<DbValue> parameters = {}) {
    return ExecuteUpdate(sql, std::span(parameters.begin(), parameters.size()));
  }
  // Without waiting, changes reach the disk by and by: for what would only be made again, were it lost in a
  // power cut. The end of the program takes nothing, and what is stored later is never there without it.
  void WaitForDisk(bool wait);
  // The id of the row that was inserted last.
  int64_t LastInsertedId() const;

  // Closes the file while the game is away, so that another one can play on; the next statement opens it
  // again.
  void Close();
  // Opens it when the player comes back. False while another game has it.
  bool Reopen();

  // Writes all that is stored into a file of its own, in place of an older one. Throws SqliteException.
  void CopyTo(const std::filesystem::path& file);

  // A change didn't fit on the disk.
  engine::Signal<> NoRoom;
  // What is remembered of the tables has to be read again: changes were taken back, or the file was closed,
  // and another game may have changed it.
  engine::Signal<> ReadAgain;

 private:
  friend class Transaction;
  // Whether the changes of the open transactions are gone, because the disk was full or the file was closed.
  bool HasLostTransaction() const;
  // Waits that many milliseconds for another game to close the file.
  void Open(int patience = 1000);
  void SecureNewFile();
  sqlite3_stmt* Prepare(std::string_view sql);
  [[noreturn]] void Fail(int errorCode, std::string_view sql);

  struct CloseConnection {
    void operator()(sqlite3* connection) const;
  };
  const std::filesystem::path _file;
  std::unique_ptr<sqlite3, CloseConnection> _connection;
  int _openTransactions = 0;  // that lie inside each other
  bool _waits = true;         // for the disk
  bool _isNew = false;        // the file itself may not be on the disk yet
};

}  // namespace game
