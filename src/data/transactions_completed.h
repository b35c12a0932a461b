// Records which purchases have been delivered to the player.
#pragma once

#include <string_view>

#include "data/key_value_table.h"
#include "engine/per_run.h"

namespace game {

// Stores the ids of completed store transactions. They are kept when the account changes, and even after a
// full wipe: the store can deliver a purchase again at any time, but the player must get the goods only once.
class TransactionsCompleted : KeyValueTable, public engine::RunService<TransactionsCompleted> {
 public:
  TransactionsCompleted() : KeyValueTable("completed_transactions", "pvalue TEXT") {}

  using KeyValueTable::KeyExists;
  // Records that a purchase has been delivered. Has to be called in the transaction that gives the goods to
  // the player.
  void Add(std::string_view transactionId, std::string_view productId) { Store(transactionId, productId); }
};

}  // namespace game
