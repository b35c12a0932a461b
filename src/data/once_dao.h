// Key/value table of integers, mostly flags, for example for completed tutorials.
#pragma once

#include "data/key_value_table.h"

namespace game {

// The table "once_operations", which is emptied when the player switches accounts. Accessed through
// OnceDataHelper.
class OnceDAO : public KeyValueTable {
 public:
  OnceDAO();

  // Returns the stored value, or 0 if the key is missing.
  int FindValueByKey(std::string_view key) const;
  void UpdateOrCreateValueByKey(std::string_view key, int value);
  // Deletes all keys with this prefix, ignoring case. "_" matches any character.
  void RemoveAllStartingWith(std::string_view prefix);
};

}  // namespace game
