#include "shell/log_tags.h"

#include <algorithm>

#include "engine/make_enum_names.h"

namespace game {
namespace {
constexpr int TagCount = engine::Index(LogTags::BoosterManager) + 1;
}

std::string_view Name(LogTags tag) { return engine::NameOf<LogTags, TagCount>(tag); }

std::optional<LogTags> FindLogTag(std::string_view name) {
  const auto names = engine::Names<LogTags, TagCount>();
  const auto found = std::find(names.begin(), names.end(), name);
  if (found == names.end()) return {};
  return LogTags(found - names.begin());
}

}  // namespace game
