// Whole numbers by key: what happened once, or a counted number of times.
#pragma once

#include "data/key_value_table.h"

namespace game {

// The table "once_operations", which every change of the player's account empties. Read and written through
// OnceDataHelper.
class OnceDAO : public KeyValueTable {
 public:
  OnceDAO();

  // The number, 0 when the key is missing.
  int FindValueByKey(std::string_view key) const;
  void UpdateOrCreateValueByKey(std::string_view key, int value);
  // Deletes all keys that begin so, in upper or lower case; "_" stands for any one character.
  void RemoveAllStartingWith(std::string_view prefix);
};

}  // namespace game
