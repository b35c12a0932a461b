// Which purchases were given to the player.
#pragma once

#include <string_view>

#include "data/key_value_table.h"
#include "engine/per_run.h"

namespace game {

// The store's ids of the transactions. They stay when the account changes, and when all progress is
// forgotten: the store may hand a purchase over again at any time, and its goods are given once.
class TransactionsCompleted : KeyValueTable, public engine::RunService<TransactionsCompleted> {
 public:
  TransactionsCompleted() : KeyValueTable("completed_transactions", "pvalue TEXT") {}

  using KeyValueTable::KeyExists;
  // Belongs into the transaction that gives the goods.
  void Add(std::string_view transactionId, std::string_view productId) { Store(transactionId, productId); }
};

}  // namespace game
