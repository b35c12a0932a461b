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

// Undoes the changes of this transaction. Only nested transactions have a savepoint. "rollback to" keeps the
// savepoint, so it has to be released afterwards.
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
