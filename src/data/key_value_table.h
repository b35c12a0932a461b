// Values by name.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "data/db_value.h"
#include "engine/format.h"

namespace game {

class SqliteDatabase;

// The number that is stored as that text, or 0 for any other text and for none.
template <class T = int>
T StoredNumber(const std::optional<std::string>& text) {
  return engine::ToNumber<T>(text.value_or("")).value_or(0);
}

// Base of the tables that keep one value for each key.
class KeyValueTable {
 public:
  // Whether something is stored for the key, be it a value that is nothing.
  bool KeyExists(std::string_view key) const { return Find(key).has_value(); }
  void DeleteByKey(std::string_view key);
  void RemoveAll();

 protected:
  // Makes the table when it is missing. `columns` are those besides the id and the key "pkey".
  KeyValueTable(std::string_view name, std::string_view columns);

  std::optional<DbValue> Find(std::string_view key, std::string_view column = "pvalue") const;
  void Store(std::string_view key, const DbValue& value);

  SqliteDatabase& Database() const { return _database; }

 private:
  SqliteDatabase& _database;
  const std::string _name;
};

}  // namespace game
