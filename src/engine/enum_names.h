// Enumerations whose values have their names as texts: in templates, fields and logs.
//
//   enum class MatchType { Yellow, Red, … };
//   engine::ValueNames EnumNames(MatchType);  // in the header; in its source, with make_enum_names.h:
//   engine::ValueNames EnumNames(MatchType) { return engine::Names<MatchType, 6>(); }
#pragma once

#include <span>
#include <string_view>
#include <type_traits>

namespace engine {

// By value, from 0; empty where a number has no name.
using ValueNames = std::span<const std::string_view>;

// The place of a value in an array that has one element for each value of the enumeration.
template <class E>
  requires std::is_enum_v<E>
constexpr int Index(E value) {
  return static_cast<int>(value);
}

}  // namespace engine
