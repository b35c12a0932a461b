#include "data/db_value.h"

#include <algorithm>
#include <limits>

namespace game {

int64_t DbValue::AsInt64() const {
  const int64_t* number = std::get_if<int64_t>(&_value);
  return number ? *number : 0;
}

int DbValue::AsInt() const {
  using Limits = std::numeric_limits<int>;
  return int(std::clamp<int64_t>(AsInt64(), Limits::min(), Limits::max()));
}

std::optional<std::string> DbValue::AsText() const {
  const std::string* text = std::get_if<std::string>(&_value);
  return text ? std::optional(*text) : std::nullopt;
}

}  // namespace game
