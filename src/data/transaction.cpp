#include "data/transaction.h"

#include "engine/guard.h"

namespace game {

Transaction::Transaction(SqliteDatabase& database)
    : _database(database), _outermost(database._openTransactions == 0) {
  _database.ExecuteUpdate(_outermost ? "begin" : "savepoint changes");
  ++_database._openTransactions;
}

Transaction::~Transaction() {
  if (_committed) return;
  const bool lost = _database.HasLostTransaction();
  --_database._openTransactions;
  if (!lost) engine::Guarded("Transaction", [this] { TakeBack(); });
  _database.ReadAgain();
}

// The outermost one isn't given back step by step: that would try to store what is left of it.
void Transaction::TakeBack() {
  if (_outermost) return void(_database.ExecuteUpdate("rollback"));
  _database.ExecuteUpdate("rollback to changes");
  _database.ExecuteUpdate("release changes");
}

void Transaction::Commit() {
  _database.ExecuteUpdate(_outermost ? "commit" : "release changes");
  --_database._openTransactions;
  _committed = true;
}

}  // namespace game
