// The colours that match.
#pragma once

#include <string_view>

#include "engine/enum_names.h"

namespace game {

// Lists of one thing for each colour are in this order.
enum class MatchType { Yellow, Red, Blue, Green, Purple, Orange, None = 100 };

inline constexpr int MatchTypeCount = 6;

constexpr bool IsColor(MatchType type) {
  return engine::Index(type) >= 0 && engine::Index(type) < MatchTypeCount;
}

engine::ValueNames EnumNames(MatchType);
std::string_view Name(MatchType type);

// The colour as it stands in the names of pictures: "red" in "items/cube_red".
constexpr std::string_view PictureColor(MatchType type) {
  constexpr std::string_view colors[] = {"yellow", "red", "blue", "green", "purple", "orange"};
  return IsColor(type) ? colors[engine::Index(type)] : std::string_view();
}

}  // namespace game
