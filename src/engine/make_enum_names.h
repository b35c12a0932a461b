// Generates the names of enumeration values from their declaration. Include this in source files only,
// because it slows down the compiler.
#pragma once

#include <array>
#include <utility>

#include "engine/enum_names.h"

namespace engine {

namespace detail {

// Returns the name of a value, or an empty string if it has none. Takes the name from this function's
// signature, where the compiler writes a named value as "game::MatchType::Red" and any other as
// "(game::MatchType)9". The function returns `auto` because g++ would add the definition of std::string_view
// to the signature.
template <auto Value>
constexpr auto ValueName() {
  std::string_view text = __PRETTY_FUNCTION__;
  text = text.substr(text.find("Value = ") + 8);
  text.remove_suffix(1);
  const size_t colon = text.rfind(':');
  return colon == text.npos || text.front() == '(' ? std::string_view() : text.substr(colon + 1);
}

template <class E, class Numbers>
struct NamesOf;
template <class E, int... I>
struct NamesOf<E, std::integer_sequence<int, I...>> {
  static constexpr std::array<std::string_view, sizeof...(I)> All{ValueName<static_cast<E>(I)>()...};
};

}  // namespace detail

// Returns the names of the values from 0 to Count − 1. An element is empty if its value has no name. If a
// value has two names, the first one is used.
template <class E, int Count>
constexpr ValueNames Names() {
  static_assert(detail::ValueName<static_cast<E>(Count)>().empty(),
                "The enumeration has more than Count values.");
  return detail::NamesOf<E, std::make_integer_sequence<int, Count>>::All;
}

// Returns the name of a value; empty if it has none, or if it isn't below Count.
template <class E, int Count>
constexpr std::string_view NameOf(E value) {
  const int index = Index(value);
  return index >= 0 && index < Count ? Names<E, Count>()[size_t(index)] : std::string_view();
}

}  // namespace engine
