#include "board/group_condition.h"

#include <algorithm>
#include <array>
#include <string_view>

#include "board/level.h"
#include "engine/format.h"
#include "levels/item_types.h"
#include "levels/level_meta_data.h"
#include "shell/log_manager.h"
#include "shell/string_extensions.h"

namespace game {
namespace {

struct CountCondition {
  std::string_view Key;
  ItemType Type;
};
constexpr CountCondition countConditions[] = {
    {"countofballoon", ItemType::Balloon},
    {"countofwatermelon", ItemType::WaterMelon},
    {"countofcoloredballoon", ItemType::ColoredBalloon},
    {"countofgiantduck", ItemType::GiantDuck},
    {"countofduck", ItemType::Duck},
    {"countofjelly", ItemType::Jelly},
};

}  // namespace

std::optional<GroupCondition> GroupCondition::Create(const MapFieldEntry& entry) {
  const std::string key = engine::LowerCaseAscii(entry.key.value_or(""));
  const auto kind = std::find_if(std::begin(countConditions), std::end(countConditions),
                                 [&](const CountCondition& counted) { return counted.Key == key; });
  if (kind == std::end(countConditions)) {
    LogManager::Error(LogTags::ItemGroup, "Cannot create condition. Unknown condition: {0}", key);
    return std::nullopt;
  }
  GroupCondition condition;
  condition._itemType = kind->Type;
  if (condition.Read(entry.value.value_or(""))) return condition;
  LogManager::Error(LogTags::ItemGroup, "Cannot read the condition {0}: {1}", key, entry.value.value_or(""));
  return std::nullopt;
}

// Reads the first comparison in the text, such as "<= 5". Ignores any other text.
bool GroupCondition::Read(std::string_view text) {
  for (; !text.empty(); text.remove_prefix(1))
    if (ReadAtBeginning(text)) return true;
  return false;
}

bool GroupCondition::ReadAtBeginning(std::string_view text) {
  // "<=" and ">=" come first, because they begin with another operator.
  constexpr std::pair<std::string_view, Comparison> comparisons[] = {
      {"<=", Comparison::LessOrEqual}, {">=", Comparison::GreaterOrEqual}, {"!=", Comparison::NotEqual},
      {"=", Comparison::Equal},        {">", Comparison::Greater},         {"<", Comparison::Less}};
  for (const auto& [sign, comparison] : comparisons) {
    if (!text.starts_with(sign)) continue;
    const size_t begin = std::min(text.find_first_not_of(" \t\r\n", sign.size()), text.size());
    const size_t end = std::min(text.find_first_not_of("0123456789", begin), text.size());
    const std::optional<int> target = engine::ToNumber<int>(text.substr(begin, end - begin));
    if (!target) return false;
    _comparison = comparison;
    _target = *target;
    return true;
  }
  return false;
}

bool GroupCondition::IsMet(const Level& level) const {
  const int count = level.ItemCounts[size_t(Index(_itemType))];
  switch (_comparison) {
    case Comparison::Equal:
      return count == _target;
    case Comparison::NotEqual:
      return count != _target;
    case Comparison::Less:
      return count < _target;
    case Comparison::LessOrEqual:
      return count <= _target;
    case Comparison::Greater:
      return count > _target;
    case Comparison::GreaterOrEqual:
      return count >= _target;
  }
  return false;
}

}  // namespace game
