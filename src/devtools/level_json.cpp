#include "devtools/level_json.h"

#include <cstdio>

#include "engine/utf8.h"
#include "engine/value.h"

namespace game {
namespace {
using engine::Value;

Value Json(int32_t number) { return number; }
Value Json(const std::string& text) { return text; }
Value Json(const MapFieldEntry& entry);
Value Json(const TiledObjectMetaData& object);
Value Json(const CellMetaData& cell);
Value Json(const GoalMetaData& goal);
Value Json(const GroupMetaData& group);
Value Json(const TutorialMetaData& tutorial);

template <class T>
Value Json(const std::optional<T>& value) {
  return value ? Json(*value) : Value();
}

template <class T>
Value Json(const std::vector<T>& items) {
  Value list = Value::List();
  for (const T& item : items) list.Push(Json(item));
  return list;
}

Value Json(const MapFieldEntry& entry) {
  return Value::Object({{"key", Json(entry.key)}, {"value", Json(entry.value)}});
}

Value Json(const TiledObjectMetaData& object) {
  return Value::Object({{"Id", object.Id}, {"Ratio", object.Ratio}, {"Properties", Json(object.Properties)}});
}

Value Json(const CellMetaData& cell) {
  return Value::Object({{"TiledObject", Json(cell.TiledObject)},
                        {"BubbleCount", cell.BubbleCount},
                        {"CellItemId", cell.CellItemId}});
}

Value Json(const GoalMetaData& goal) {
  return Value::Object({{"Name", Json(goal.Name)}, {"Count", goal.Count}});
}

Value Json(const GroupMetaData& group) {
  return Value::Object(
      {{"Name", Json(group.Name)},
       {"Ratio", group.Ratio},
       {"ConditionAndIsUsed", group.ConditionAndIsUsed},
       {"GeneratePerTurn", group.GeneratePerTurn},
       {"Items", Json(group.Items)},
       {"Conditions", Json(group.Conditions)},
       {"DropInterval", group.DropInterval},
       {"DropPosList", Json(group.DropPosList)},
       {"UseForDrop", group.UseForDrop},
       {"BarrelWeights", group.BarrelWeights.empty() ? Value() : Value(group.BarrelWeights)}});
}

Value Json(const TutorialMetaData& tutorial) {
  return Value::Object(
      {{"Level", tutorial.Level}, {"Highlights", Json(tutorial.Highlights)}, {"Text", Json(tutorial.Text)}});
}

// Replaces characters outside of ASCII with escape sequences of their UTF-16 code units.
std::string EscapeNonAscii(std::string_view json) {
  std::string ascii;
  const auto escape = [&](unsigned unit) {
    char text[8];
    std::snprintf(text, sizeof text, "\\u%04x", unit);
    ascii += text;
  };
  for (size_t at = 0; at < json.size();) {
    const char32_t code = engine::NextCodePoint(json, at);
    if (code >= 0x10000) {
      escape(unsigned(0xD800 + ((code - 0x10000) >> 10)));
      escape(unsigned(0xDC00 + ((code - 0x10000) & 0x3FF)));
    } else if (code > 126) {
      escape(unsigned(code));
    } else {
      ascii += char(code);
    }
  }
  return ascii;
}

}  // namespace

std::string LevelJson(const LevelMetaData& level) {
  return EscapeNonAscii(Value::Object({{"Name", Json(level.Name)},
                                       {"Width", level.Width},
                                       {"Height", level.Height},
                                       {"MoveCount", level.MoveCount},
                                       {"GoalList", Json(level.GoalList)},
                                       {"CellList", Json(level.CellList)},
                                       {"GroupList", Json(level.GroupList)},
                                       {"Stars", Json(level.Stars)},
                                       {"Tutorial", Json(level.Tutorial)},
                                       {"PotionColorData", Json(level.PotionColorData)},
                                       {"TubeColorData", Json(level.TubeColorData)}})
                            .Text());
}

}  // namespace game
