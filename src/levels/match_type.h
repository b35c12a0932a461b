// The colours of cubes and of everything that reacts to them.
#pragma once

#include <string_view>

#include "engine/enum_names.h"

namespace game {

// The colours of cubes. Lists with one entry for each colour use this order.
enum class MatchType { Yellow, Red, Blue, Green, Purple, Orange, None = 100 };

inline constexpr int MatchTypeCount = 6;

constexpr bool IsColor(MatchType type) {
  return engine::Index(type) >= 0 && engine::Index(type) < MatchTypeCount;
}

engine::ValueNames EnumNames(MatchType);
std::string_view Name(MatchType type);

// Returns the colour as it is written in the names of pictures: "red" in "items/cube_red".
constexpr std::string_view PictureColor(MatchType type) {
  constexpr std::string_view colors[] = {"yellow", "red", "blue", "green", "purple", "orange"};
  return IsColor(type) ? colors[engine::Index(type)] : std::string_view();
}

}  // namespace game
