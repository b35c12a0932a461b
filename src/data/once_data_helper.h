// Flags and counters for events that happen once or a limited number of times.
#pragma once

#include <string_view>

#include "data/once_dao.h"
#include "engine/per_run.h"

namespace game {

// Flags and counters by key. A missing key counts as 0. All keys are listed in data/keys.h. When the player
// switches accounts, only the permanent flags are kept.
class OnceDataHelper : public engine::RunService<OnceDataHelper> {
 public:
  int FindValue(std::string_view key) const { return _dao.FindValueByKey(key); }
  bool KeyExists(std::string_view key) const { return _dao.KeyExists(key); }
  // Whether the number stored for the key is exactly 1.
  bool IsCompleted(std::string_view key) const { return FindValue(key) == 1; }
  // Whether the number stored for the key is at least `value`.
  bool IsCompleted(std::string_view key, int value) const { return FindValue(key) >= value; }
  void CompleteKey(std::string_view key) { SetValue(key, 1); }
  void IncreaseKeyBy(std::string_view key, int increase) { SetValue(key, FindValue(key) + increase); }
  void SetValue(std::string_view key, int value) { _dao.UpdateOrCreateValueByKey(key, value); }
  void Remove(std::string_view key) { _dao.DeleteByKey(key); }
  // Removes all keys with this prefix, ignoring case. "_" matches any character.
  void RemoveAllStartingWith(std::string_view prefix) { _dao.RemoveAllStartingWith(prefix); }

  // Flags that are kept when the account changes.
  bool IsPermanentCompleted(std::string_view key) const;
  void PermanentCompleteKey(std::string_view key);

  // Deletes everything except the permanent flags.
  void Reset() { _dao.RemoveAll(); }

 private:
  OnceDAO _dao;
};

}  // namespace game
