// Small texts by key that the game server has to learn of.
#pragma once

#include "data/key_value_table.h"
#include "engine/per_run.h"

namespace game {

// The table "simple_sync_properties". A value is synced once the server has it.
class SimpleSyncPropertiesDAO : public KeyValueTable, public engine::SingleInstance<SimpleSyncPropertiesDAO> {
 public:
  SimpleSyncPropertiesDAO();

  // Whether the server has the value; a missing key counts as synced.
  bool IsKeySynced(std::string_view key) const;
  // The text, or none when the key is missing or holds nothing.
  std::optional<std::string> FindValueByKey(std::string_view key) const;
  // The same; a missing key is made and gets the default.
  std::optional<std::string> FindValueByKey(std::string_view key, std::optional<std::string> defaultValue,
                                            bool synced);
  void UpdateOrCreateValueByKey(std::string_view key, const std::optional<std::string>& value, bool synced);
};

}  // namespace game
