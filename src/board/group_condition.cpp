#include "board/group_condition.h"

#include <algorithm>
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

// "<=" and ">=" come first, because they begin with another operator.
constexpr struct {
  std::string_view Sign;
  bool (*IsMet)(int count, int target);
} operators[] = {
    {"<=", [](int count, int target) { return count <= target; }},
    {">=", [](int count, int target) { return count >= target; }},
    {"!=", [](int count, int target) { return count != target; }},
    {"=", [](int count, int target) { return count == target; }},
    {">", [](int count, int target) { return count > target; }},
    {"<", [](int count, int target) { return count < target; }},
};

// Reads the number at the beginning of the text, after any spaces.
std::optional<int> ReadNumber(std::string_view text) {
  text.remove_prefix(std::min(text.find_first_not_of(" \t\r\n"), text.size()));
  return engine::ToNumber<int>(text.substr(0, text.find_first_not_of("0123456789")));
}

}  // namespace

std::optional<GroupCondition> GroupCondition::Create(const MapFieldEntry& entry) {
  const std::string key = engine::LowerCaseAscii(entry.key.value_or(""));
  const auto kind = std::ranges::find(countConditions, key, &CountCondition::Key);
  if (kind == std::end(countConditions)) {
    LogManager::Error(LogTags::ItemGroup, "Cannot create condition. Unknown condition: {0}", key);
    return std::nullopt;
  }
  // Uses the first comparison in the text, such as "<= 5". Ignores any other text.
  const std::string value = entry.value.value_or("");
  for (std::string_view text = value; !text.empty(); text.remove_prefix(1)) {
    const auto used =
        std::ranges::find_if(operators, [&](auto& known) { return text.starts_with(known.Sign); });
    if (used == std::end(operators)) continue;
    if (const auto target = ReadNumber(text.substr(used->Sign.size())))
      return GroupCondition(kind->Type, used->IsMet, *target);
  }
  LogManager::Error(LogTags::ItemGroup, "Cannot read the condition {0}: {1}", key, value);
  return std::nullopt;
}

bool GroupCondition::IsMet(const Level& level) const {
  return _isMet(level.ItemCounts[size_t(Index(_itemType))], _target);
}

}  // namespace game
