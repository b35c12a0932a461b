#include "shell/log_tags.h"

#include <algorithm>
#include <iterator>

namespace game {
namespace {
constexpr std::string_view names[] = {
#define TAG(name) #name,
    GAME_LOG_TAGS(TAG)
#undef TAG
};
}  // namespace

std::string_view Name(LogTags tag) {
  const auto index = size_t(tag);
  return index < std::size(names) ? names[index] : "?";
}

std::optional<LogTags> FindLogTag(std::string_view name) {
  const auto* found = std::find(std::begin(names), std::end(names), name);
  if (found == std::end(names)) return {};
  return LogTags(found - std::begin(names));
}

}  // namespace game
