// Base class of the database tables that store single values by key.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "data/db_value.h"
#include "engine/format.h"

namespace game {

class SqliteDatabase;

// Parses a stored number. Returns 0 if the string is missing or isn't a number.
template <class T = int>
T NumberOrZero(const std::optional<std::string>& text) {
  return engine::ToNumber<T>(text.value_or("")).value_or(0);
}

// Base class of tables with the columns "pkey" and "pvalue". Derived classes define the type of the values.
class KeyValueTable {
 public:
  // Whether the key exists, even if its value is null.
  bool KeyExists(std::string_view key) const { return Find(key).has_value(); }
  void DeleteByKey(std::string_view key);
  void RemoveAll();

 protected:
  // Creates the table if it doesn't exist. `otherColumns`: SQL definitions of all columns except the id and
  // the key "pkey".
  KeyValueTable(std::string_view name, std::string_view otherColumns);

  std::optional<DbValue> Find(std::string_view key, std::string_view column = "pvalue") const;
  void Store(std::string_view key, const DbValue& value);

  SqliteDatabase& Database() const { return _database; }

 private:
  SqliteDatabase& _database;
  const std::string _name;
};

}  // namespace game
