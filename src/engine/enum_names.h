// Names of enumeration values as strings, for templates and logs.
//
// In the header of the enumeration:
//   enum class MatchType { Yellow, Red, … };
//   engine::ValueNames EnumNames(MatchType);
// In its source file, which includes make_enum_names.h:
//   engine::ValueNames EnumNames(MatchType) { return engine::Names<MatchType, 6>(); }
#pragma once

#include <span>
#include <string_view>
#include <type_traits>

namespace engine {

// Names of all values of an enumeration, starting with the value 0. An element is empty if its value has no
// name.
using ValueNames = std::span<const std::string_view>;

// Returns the value as a number, for use as an array index.
template <class E>
  requires std::is_enum_v<E>
constexpr int Index(E value) {
  return static_cast<int>(value);
}

}  // namespace engine
