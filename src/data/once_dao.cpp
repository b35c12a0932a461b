#include "data/once_dao.h"

#include "data/database_manager.h"

namespace game {

OnceDAO::OnceDAO() : KeyValueTable("once_operations", "pvalue INTEGER NOT NULL DEFAULT 0") {}

int OnceDAO::FindValueByKey(std::string_view key) const { return Find(key).value_or(0).AsInt(); }

void OnceDAO::UpdateOrCreateValueByKey(std::string_view key, int value) { Store(key, value); }

void OnceDAO::RemoveAllStartingWith(std::string_view prefix) {
  Database().ExecuteUpdate("delete from once_operations where pkey like ?", {std::string(prefix) + "%"});
}

}  // namespace game
