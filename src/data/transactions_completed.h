// Records which purchases have been delivered to the player.
#pragma once

#include <string_view>

#include "data/key_value_table.h"
#include "engine/per_run.h"

namespace game {

// Stores the ids of completed store transactions, so that the player gets the goods only once. Even a full
// wipe keeps the ids, because the store can deliver a purchase again at any time.
class TransactionsCompleted : KeyValueTable, public engine::RunService<TransactionsCompleted> {
 public:
  TransactionsCompleted() : KeyValueTable("completed_transactions", "pvalue TEXT") {}

  using KeyValueTable::KeyExists;
  // Records that a purchase has been delivered. Has to be called in the transaction that gives the goods to
  // the player.
  void Add(std::string_view transactionId, std::string_view productId) { Store(transactionId, productId); }
};

}  // namespace game
