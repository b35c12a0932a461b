// Changes that belong together.
#pragma once

#include "data/sqlite_database.h"

namespace game {

// All changes made during its life are stored together by Commit, or not at all. Transactions may lie inside
// each other: the changes are on the disk when the outermost one is committed.
class Transaction {
 public:
  explicit Transaction(SqliteDatabase& database);
  ~Transaction();
  Transaction(const Transaction&) = delete;
  Transaction& operator=(const Transaction&) = delete;

  void Commit();

 private:
  SqliteDatabase& _database;
  bool _open = true;
};

}  // namespace game
