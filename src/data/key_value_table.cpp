#include "data/key_value_table.h"

#include "data/database_manager.h"

namespace game {

KeyValueTable::KeyValueTable(std::string_view name, std::string_view otherColumns)
    : _database(*DatabaseManager::Instance()), _name(name) {
  _database.ExecuteUpdate(
      "create table if not exists " + _name +
      " (id INTEGER NOT NULL PRIMARY KEY AUTOINCREMENT UNIQUE, pkey TEXT NOT NULL UNIQUE, " +
      std::string(otherColumns) + ")");
}

std::optional<DbValue> KeyValueTable::Find(std::string_view key, std::string_view column) const {
  const DataTable found =
      _database.ExecuteQuery("select " + std::string(column) + " from " + _name + " where pkey = ?", {key});
  return found.empty() ? std::nullopt : std::optional(found[0][0]);
}

void KeyValueTable::Store(std::string_view key, const DbValue& value) {
  if (Find(key) == value) return;  // already stored
  _database.ExecuteUpdate("insert into " + _name +
                              " (pkey, pvalue) values (?, ?) on conflict (pkey) do update set pvalue = "
                              "excluded.pvalue",
                          {key, value});
}

void KeyValueTable::DeleteByKey(std::string_view key) {
  _database.ExecuteUpdate("delete from " + _name + " where pkey = ?", {key});
}

void KeyValueTable::RemoveAll() { _database.ExecuteUpdate("delete from " + _name); }

}  // namespace game
