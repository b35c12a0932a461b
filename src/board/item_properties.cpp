#include "board/item_properties.h"

#include "engine/format.h"
#include "levels/level_meta_data.h"
#include "shell/log_manager.h"

namespace game {
namespace {

template <class T>
void ReadNumber(std::string_view key, const std::string& value, T& field) {
  if (const std::optional<int> number = engine::ToNumber<int>(value))
    field = static_cast<T>(*number);
  else
    LogManager::Error(LogTags::LevelBuilder, "The property {0} of a piece is not a number: {1}", key, value);
}

// Reads the offset of the sign that is drawn on a wall, such as "0.5:-1".
void ReadOffset(const std::string& value, engine::Vec2& offset) {
  const size_t colon = value.find(':');
  if (colon == value.npos || value.find(':', colon + 1) != value.npos) return;
  const std::string_view text = value;
  offset = {engine::ToNumber<float>(text.substr(0, colon)).value_or(0),
            engine::ToNumber<float>(text.substr(colon + 1)).value_or(0)};
}

// Reads the scale of the sign that is drawn on a wall. Rejects a scale of 0 or less.
void ReadScale(const std::string& value, float& scale) {
  const std::optional<float> number = engine::ToNumber<float>(value);
  if (number && *number > 0)
    scale = *number;
  else
    LogManager::Error(LogTags::LevelBuilder, "The scale of a piece is invalid: {0}", value);
}

}  // namespace

ItemProperties::ItemProperties(std::span<const MapFieldEntry> entries) {
  if (entries.empty()) return;
  MatchType = game::MatchType::None;  // the default colour is only for pieces without any properties
  for (const MapFieldEntry& entry : entries) {
    const std::string key = engine::LowerCaseAscii(entry.key.value_or(""));
    const std::string value = entry.value.value_or("");
    if (key == "frame")
      HasFrame |= value == "1";
    else if (key == "capacity")
      ReadNumber(key, value, Capacity);
    else if (key == "order")
      ReadNumber(key, value, Order);
    else if (key == "direction")
      ReadNumber(key, value, Direction);
    else if (key == "matchtype")
      ReadNumber(key, value, MatchType);
    else if (key == "wall")
      WallGroup = value;
    else if (key == "offset")
      ReadOffset(value, Offset);
    else if (key == "scale" && !value.empty())
      ReadScale(value, Scale);
  }
}

}  // namespace game
