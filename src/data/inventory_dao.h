// Table of the player's balances.
#pragma once

#include "data/generic_dao.h"
#include "data/sqlite_database.h"

namespace game {

// A balance, such as the number of coins. `Synced` is 1 if the server knows the current amount.
struct InventoryItemEntity : Entity {
  int ItemId = 0;  // an InventoryItemType
  int Amount = 0;
  int Synced = 0;
};

// The table "Inventory". Only InventoryHelper uses it.
class InventoryDao : public GenericDao<InventoryItemEntity> {
 public:
  InventoryDao()
      : GenericDao("Inventory", AutoIncrement,
                   {{"itemId", "INTEGER NOT NULL", &InventoryItemEntity::ItemId},
                    {"amount", "INTEGER NOT NULL", &InventoryItemEntity::Amount},
                    {"synced", "INTEGER NOT NULL", &InventoryItemEntity::Synced}}) {}

  // Marks all balances as known to the server.
  void MarkInventoriesAsSynced() {
    Rows().Database().ExecuteUpdate("update Inventory set synced = 1 where synced = 0");
  }
};

}  // namespace game
