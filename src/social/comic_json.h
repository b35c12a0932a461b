// Reads records from the JSON objects that the teams server sends.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/format.h"
#include "engine/value.h"

namespace game {

// Thrown when a record contains invalid data. Use ReadRecord for records from the server: it drops invalid
// ones.
struct RecordError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct ComicJson {
  // Returns the string stored under `key`, with line breaks replaced by spaces. Returns an empty string if
  // the value isn't a string.
  static std::string GetString(std::string_view key, const engine::Value& map);
  // Returns the integer stored under `key`, either as a number or as a string. Returns 0 if the value is
  // missing or invalid. If `map` isn't an object, returns `defaultValue`.
  static int64_t GetLong(std::string_view key, const engine::Value& map, int64_t defaultValue = 0);
  // Same as GetLong, but throws RecordError if the value is invalid, because a record with a wrong id is
  // useless. A missing value isn't an error.
  static int64_t GetId(std::string_view key, const engine::Value& map);
  static void LogDroppedRecord(std::string_view why);
};

// Reads a record from an object. If a field is invalid, logs that and returns nothing.
template <class T>
std::optional<T> ReadRecord(const engine::Value& map) {
  try {
    return T(map);
  } catch (const RecordError& error) {
    ComicJson::LogDroppedRecord(error.what());
    return {};
  }
}

// Reads the records of a list, leaving out invalid ones.
template <class T>
std::vector<T> ReadRecords(const engine::Value& list) {
  std::vector<T> records;
  for (const engine::Value& item : list.Items()) {
    if (!item.IsObject()) {
      ComicJson::LogDroppedRecord("expected an object in a list");
      continue;
    }
    if (auto record = ReadRecord<T>(item)) records.push_back(std::move(*record));
  }
  return records;
}

// Reads the records of an object whose keys are ids, leaving out invalid ones.
template <class T>
std::map<int64_t, T> ReadRecordsById(const engine::Value& map) {
  std::map<int64_t, T> records;
  for (const auto& [key, value] : map.Members()) {
    const auto id = engine::ToNumber<int64_t>(key);
    if (!id) {
      ComicJson::LogDroppedRecord("the key \"" + key + "\" is not an id");
      continue;
    }
    if (auto record = ReadRecord<T>(value)) records.insert_or_assign(*id, std::move(*record));
  }
  return records;
}

}  // namespace game
