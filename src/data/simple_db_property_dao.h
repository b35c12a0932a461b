// Key/value table of strings: accounts, settings, information from servers, states of events.
#pragma once

#include "data/key_value_table.h"
#include "engine/per_run.h"

namespace game {

// Stores strings by key, in the table "simple_properties". Changing the player's account doesn't empty the
// table; only a full wipe does. All keys are listed in data/keys.h.
class SimpleDbPropertyDao : public KeyValueTable, public engine::RunService<SimpleDbPropertyDao> {
 public:
  SimpleDbPropertyDao();

  // Returns the value, or none if it is null or the key is missing.
  std::optional<std::string> FindValueByKey(std::string_view key) const;
  // Returns the value. If the key is missing, creates it with the default value, which may be null.
  std::optional<std::string> FindValueByKey(std::string_view key, std::optional<std::string> defaultValue);
  // Stores the value. An empty optional is stored as null.
  void UpdateOrCreateValueByKey(std::string_view key, const std::optional<std::string>& value);
};

}  // namespace game
