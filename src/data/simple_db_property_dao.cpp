#include "data/simple_db_property_dao.h"

#include "engine/guard.h"

namespace game {

SimpleDbPropertyDao::SimpleDbPropertyDao() : KeyValueTable("simple_properties", "pvalue TEXT") {}

std::optional<std::string> SimpleDbPropertyDao::FindValueByKey(std::string_view key) const {
  return Find(key).value_or(DbValue()).AsText();
}

std::optional<std::string> SimpleDbPropertyDao::FindValueByKey(std::string_view key,
                                                               std::optional<std::string> defaultValue) {
  if (const auto found = Find(key)) return found->AsText();
  // Ignores errors when storing the default value, so that reading works even if the disk is full.
  engine::RunGuarded("SimpleDbPropertyDao", [&] { Store(key, defaultValue); });
  return defaultValue;
}

void SimpleDbPropertyDao::UpdateOrCreateValueByKey(std::string_view key,
                                                   const std::optional<std::string>& value) {
  Store(key, value);
}

}  // namespace game
