#include "wire/session_messages.h"

#include "engine/format.h"

namespace wire {

std::optional<LinkedAccount> LinkedAccount::Parse(std::string_view result) {
  constexpr std::string_view start = "ok ";
  if (!result.starts_with(start)) return {};
  result.remove_prefix(start.size());
  const size_t blank = result.find(' ');
  if (blank == result.npos || result.find(' ', blank + 1) != result.npos) return {};
  const auto userId = engine::ToNumber<int64_t>(result.substr(0, blank));
  const std::string token(result.substr(blank + 1));
  if (!userId || *userId <= 0 || token.empty()) return {};
  return LinkedAccount{*userId, token};
}

}  // namespace wire
