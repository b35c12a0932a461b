#include "social/comic_json.h"

#include <cmath>

#include "engine/utf8.h"
#include "shell/log_manager.h"

namespace game {
namespace {

std::optional<int64_t> ReadInteger(const engine::Value& value) {
  if (value.IsNull()) return 0;
  if (value.IsBool()) return value.AsBool();
  if (value.IsNumber() && std::abs(value.AsNumber()) < 0x1p63) return std::llrint(value.AsNumber());
  return engine::ToNumber<int64_t>(value.AsString());
}

}  // namespace

std::string ComicJson::GetString(std::string_view key, const engine::Value& map) {
  return engine::ToSingleLine(map[key].AsString());
}

int64_t ComicJson::GetLong(std::string_view key, const engine::Value& map, int64_t defaultValue) {
  return map.IsObject() ? ReadInteger(map[key]).value_or(0) : defaultValue;
}

int64_t ComicJson::GetId(std::string_view key, const engine::Value& map) {
  if (const auto number = ReadInteger(map[key])) return *number;
  throw RecordError("\"" + std::string(key) + "\" is not an integer");
}

void ComicJson::LogDroppedRecord(std::string_view why) {
  LogManager::Error(LogTags::SocialSession, "Dropped a record from the teams server: {0}", why);
}

}  // namespace game
