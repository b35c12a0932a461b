#include "data/transaction.h"

#include "engine/guard.h"

namespace game {

// Savepoints, because they can be nested; the outermost one acts as an ordinary transaction.
Transaction::Transaction(SqliteDatabase& database) : _database(database) {
  _database.ExecuteUpdate("savepoint changes");
}

Transaction::~Transaction() {
  if (!_open) return;
  engine::Guarded("Transaction", [this] {
    _database.ExecuteUpdate("rollback to changes");
    _database.ExecuteUpdate("release changes");
  });
  _database.RolledBack();
}

void Transaction::Commit() {
  _database.ExecuteUpdate("release changes");
  _open = false;
}

}  // namespace game
