#include "data/transaction.h"

#include "engine/guard.h"

namespace game {

Transaction::Transaction(SqliteDatabase& database) : _database(database), _outer(database._openTransaction) {
  _database.ExecuteUpdate(_outer ? "savepoint changes" : "begin");
  _database._openTransaction = this;
}

Transaction::~Transaction() {
  if (_isCommitted) return;
  const bool lost = _database.HasLostTransaction();
  _database._openTransaction = _outer;
  if (!lost) engine::RunGuarded("Transaction", [this] { Rollback(); });
  _database.CacheInvalidated();
}

// Undoes the changes of this transaction. Only nested transactions have a savepoint. "rollback to" keeps the
// savepoint, so it has to be released afterwards.
void Transaction::Rollback() {
  if (!_outer) {
    _database.ExecuteUpdate("rollback");
    return;
  }
  _database.ExecuteUpdate("rollback to changes");
  _database.ExecuteUpdate("release changes");
}

void Transaction::Commit() {
  _database.ExecuteUpdate(_outer ? "release changes" : "commit");
  _database._openTransaction = _outer;
  _isCommitted = true;
  for (std::function<void()>& action : _afterCommit)
    engine::RunGuarded("AfterCommit", [&] { _database.AfterCommit(std::move(action)); });
}

}  // namespace game
