#include "data/transaction.h"

#include "engine/guard.h"

namespace game {

Transaction::Transaction(SqliteDatabase& database)
    : _database(database), _isOutermost(database._openTransactions == 0) {
  _database.ExecuteUpdate(_isOutermost ? "begin" : "savepoint changes");
  ++_database._openTransactions;
}

Transaction::~Transaction() {
  if (_isCommitted) return;
  const bool lost = _database.HasLostTransaction();
  --_database._openTransactions;
  if (!lost) engine::RunGuarded("Transaction", [this] { Rollback(); });
  _database.CacheInvalidated();
}

// The outermost transaction was started with "begin", so it has no savepoint and is rolled back as a whole.
// In a nested one, "rollback to" undoes the changes but keeps the savepoint, which then has to be released.
void Transaction::Rollback() {
  if (_isOutermost) {
    _database.ExecuteUpdate("rollback");
    return;
  }
  _database.ExecuteUpdate("rollback to changes");
  _database.ExecuteUpdate("release changes");
}

void Transaction::Commit() {
  _database.ExecuteUpdate(_isOutermost ? "commit" : "release changes");
  --_database._openTransactions;
  _isCommitted = true;
}

}  // namespace game
