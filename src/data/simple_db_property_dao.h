// Short texts by key: accounts, settings, information from servers, states of events.
#pragma once

#include "data/key_value_table.h"
#include "engine/per_run.h"

namespace game {

// Stores texts by key, in the table "simple_properties". They are kept when the player's account changes, and
// deleted only by a full wipe. All keys are listed in data/keys.h.
class SimpleDbPropertyDao : public KeyValueTable, public engine::RunService<SimpleDbPropertyDao> {
 public:
  SimpleDbPropertyDao();

  // Returns the text, or none if the key is missing or its value is null.
  std::optional<std::string> FindValueByKey(std::string_view key) const;
  // Returns the text. If the key is missing, creates it with the default value, which may be null.
  std::optional<std::string> FindValueByKey(std::string_view key, std::optional<std::string> defaultValue);
  // Stores the text, or null if there is none.
  void UpdateOrCreateValueByKey(std::string_view key, const std::optional<std::string>& value);
};

}  // namespace game
