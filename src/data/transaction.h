// Groups changes to the database, so that either all of them are stored or none.
#pragma once

#include <functional>
#include <vector>

#include "data/sqlite_database.h"

namespace game {

// Groups changes that belong together. Commit stores them; without it, the destructor undoes them.
// Transactions can be nested: the changes are on the disk once the outermost one is committed. If the disk is
// full, all changes since the start of the outermost transaction are lost. Further changes are rejected until
// it ends.
class Transaction {
 public:
  // Begins the transaction. Throws SqliteException on failure.
  explicit Transaction(SqliteDatabase& database);
  ~Transaction();
  Transaction(const Transaction&) = delete;
  Transaction& operator=(const Transaction&) = delete;

  // Throws SqliteException on failure.
  void Commit();

 private:
  friend SqliteDatabase;
  void Rollback();

  SqliteDatabase& _database;
  Transaction* const _outer;                        // null for the outermost transaction
  std::vector<std::function<void()>> _afterCommit;  // see SqliteDatabase::AfterCommit
  bool _isCommitted = false;
};

}  // namespace game
