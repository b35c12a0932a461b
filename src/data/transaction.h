// Changes that belong together.
#pragma once

#include "data/sqlite_database.h"

namespace game {

// All changes made during its life are stored together by Commit, or not at all. Transactions may lie inside
// each other: each takes back its own changes only, and all are on the disk when the outermost one is
// committed. When the disk is full, everything since the outermost one began is lost at once; no change is
// taken any more until that one has ended, and the next one begins anew.
class Transaction {
 public:
  // Throws SqliteException, as Commit does.
  explicit Transaction(SqliteDatabase& database);
  ~Transaction();
  Transaction(const Transaction&) = delete;
  Transaction& operator=(const Transaction&) = delete;

  void Commit();

 private:
  void TakeBack();

  SqliteDatabase& _database;
  const bool _outermost;
  bool _committed = false;
};

}  // namespace game
