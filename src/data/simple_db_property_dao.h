// Small texts by key: identity, settings, what the server said, states of events.
#pragma once

#include "data/key_value_table.h"
#include "engine/per_run.h"

namespace game {

// The table "simple_properties". A change of the player's account leaves it in place; only a full wipe
// empties it. The keys stand in data/keys.h.
class SimpleDbPropertyDao : public KeyValueTable, public engine::RunService<SimpleDbPropertyDao> {
 public:
  SimpleDbPropertyDao();

  // The text, or none when the key is missing or holds nothing.
  std::optional<std::string> FindValueByKey(std::string_view key) const;
  // The same; a missing key is made and gets the default, which may be nothing.
  std::optional<std::string> FindValueByKey(std::string_view key, std::optional<std::string> defaultValue);
  // Stores the text, which may be nothing.
  void UpdateOrCreateValueByKey(std::string_view key, const std::optional<std::string>& value);
};

}  // namespace game
