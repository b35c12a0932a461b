// Small values that are stored between runs.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace engine {

// Stores numbers and strings by name. Save writes changes to the disk; the application calls it when the game
// goes to the background or ends. If the file is damaged, a backup copy is used instead.
class Preferences {
 public:
  // The game's preferences, read from Files::Current() on first use.
  static Preferences& Current();

  // Return the value, or `fallback` if there is no value of this type.
  int GetInt(std::string_view key, int fallback = 0) const;
  float GetFloat(std::string_view key, float fallback = 0) const;
  std::string GetString(std::string_view key, std::string_view fallback = {}) const;
  bool HasKey(std::string_view key) const { return _values.find(key) != _values.end(); }

  void SetInt(std::string_view key, int value) { Set(key, value); }
  void SetFloat(std::string_view key, float value) { Set(key, value); }
  void SetString(std::string_view key, std::string_view value) { Set(key, std::string(value)); }
  void DeleteKey(std::string_view key);

  // Writes all changes to the disk. Returns false if that fails; the next call tries again.
  bool Save();

 private:
  using Value = std::variant<int, float, std::string>;
  Preferences();
  bool Load(const std::optional<std::string>& text);
  void Set(std::string_view key, Value value);

  std::map<std::string, Value, std::less<>> _values;
  uint64_t _filesId;
  bool _changed = false;
};

}  // namespace engine
