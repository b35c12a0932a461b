// Reads the records of the teams server, which are JSON objects.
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

// A record can't be what it says. Whoever reads records from the server uses ReadRecord, which drops it.
struct RecordError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct ComicJson {
  // The member of that name in one line; empty when it is no text.
  static std::string GetString(std::string_view key, const engine::Value& map);
  // The member as a whole number, whether it is written as one or in a text; 0 when it is missing or no such
  // number, and `defaultValue` when there is no map at all.
  static int64_t GetLong(std::string_view key, const engine::Value& map, int64_t defaultValue = 0);
  // The same for what the record can't do without. Throws RecordError when it is no whole number.
  static int64_t GetId(std::string_view key, const engine::Value& map);
  // Tells the log that a record was left out.
  static void LogDropped(std::string_view why);
};

// The record that the object describes; none when a field holds nonsense, which is logged.
template <class T>
std::optional<T> ReadRecord(const engine::Value& map) {
  try {
    return T(map);
  } catch (const RecordError& error) {
    ComicJson::LogDropped(error.what());
    return {};
  }
}

// The records of a list. Those that make no sense are left out.
template <class T>
std::vector<T> ReadRecords(const engine::Value& list) {
  std::vector<T> records;
  for (const engine::Value& item : list.Items()) {
    if (!item.IsObject()) ComicJson::LogDropped("an object is wanted in a list");
    auto record = item.IsObject() ? ReadRecord<T>(item) : std::nullopt;
    if (record) records.push_back(std::move(*record));
  }
  return records;
}

// The records of an object whose keys are ids. Those that make no sense are left out.
template <class T>
std::map<int64_t, T> ReadRecordsById(const engine::Value& map) {
  std::map<int64_t, T> records;
  for (const auto& [key, value] : map.Members()) {
    const auto id = engine::ToNumber<int64_t>(key);
    if (!id) ComicJson::LogDropped("the key \"" + key + "\" is no id");
    auto record = id ? ReadRecord<T>(value) : std::nullopt;
    if (record) records.insert_or_assign(*id, std::move(*record));
  }
  return records;
}

}  // namespace game
