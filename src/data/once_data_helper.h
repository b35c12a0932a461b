// Flags and counters for what happens once or a counted number of times.
#pragma once

#include <string_view>

#include "data/once_dao.h"
#include "engine/per_run.h"

namespace game {

// A missing key counts as 0. The keys stand in data/keys.h. A change of the account forgets them all, except
// the permanent ones.
class OnceDataHelper : public engine::RunService<OnceDataHelper> {
 public:
  int FindValue(std::string_view key) const { return _dao.FindValueByKey(key); }
  bool KeyExists(std::string_view key) const { return _dao.KeyExists(key); }
  // Whether the value is exactly 1.
  bool IsCompleted(std::string_view key) const { return FindValue(key) == 1; }
  // Whether the value has reached that number.
  bool IsCompleted(std::string_view key, int value) const { return FindValue(key) >= value; }
  // Stores 1.
  void CompleteKey(std::string_view key) { SetValue(key, 1); }
  void IncreaseKeyBy(std::string_view key, int increase) { SetValue(key, FindValue(key) + increase); }
  void SetValue(std::string_view key, int value) { _dao.UpdateOrCreateValueByKey(key, value); }
  void Remove(std::string_view key) { _dao.DeleteByKey(key); }
  // Removes all keys that begin so, in upper or lower case; "_" stands for any one character.
  void RemoveAllStartingWith(std::string_view prefix) { _dao.RemoveAllStartingWith(prefix); }

  // Flags that outlive a change of the account.
  bool IsPermanentCompleted(std::string_view key) const;
  void PermanentCompleteKey(std::string_view key);

  // Forgets all but the permanent flags.
  void Reset() { _dao.RemoveAll(); }

 private:
  OnceDAO _dao;
};

}  // namespace game
