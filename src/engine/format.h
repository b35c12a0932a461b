// Numbers and texts into sentences and back, the same in every language of the device.
#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

namespace engine {

// One value to be put into a pattern: a whole number, a fraction, a switch, a text or an enumeration. It
// refers to the text that it was made from, so it lives within one call.
class FormatValue {
 public:
  FormatValue(bool value) : _value(value) {}
  template <std::integral T>
  FormatValue(T value) : _value(int64_t(value)) {}
  FormatValue(uint64_t value) : _value(value) {}
  FormatValue(float value) : _value(value) {}
  FormatValue(double value) : _value(value) {}
  FormatValue(const char* text) : _value(std::string_view(text ? text : "")) {}
  FormatValue(std::string_view text) : _value(text) {}
  FormatValue(const std::string& text) : _value(std::string_view(text)) {}
  // By name, where the enumeration has EnumNames; else by number.
  template <class E>
    requires std::is_enum_v<E>
  FormatValue(E value) : _value(int64_t(value)) {
    if constexpr (requires { EnumNames(value); }) {
      const auto names = EnumNames(value);
      const size_t place = size_t(value);
      if (place < names.size() && !names[place].empty()) _value = names[place];
    }
  }

  // Writes the value behind the text. `how` is what stood after the colon in the pattern.
  void AppendTo(std::string& text, std::string_view how = {}) const;

 private:
  std::variant<int64_t, uint64_t, float, double, bool, std::string_view> _value;
};

// Fills the pattern's places with the values:
//   {0}      the first value as it is
//   {0:n0}   with commas between the thousands, here without decimals (n2: with two)
//   {0:00}   with at least two digits
//   {0:0.00} with exactly two decimals
//   {{ }}    the braces themselves
// It never fails: a place that can't be filled stays as it stands.
std::string FormatList(std::string_view pattern, std::span<const FormatValue> values);

template <class... Values>
std::string Format(std::string_view pattern, const Values&... values) {
  if constexpr (sizeof...(Values) == 0) {
    return FormatList(pattern, {});
  } else {
    const FormatValue list[] = {FormatValue(values)...};
    return FormatList(pattern, list);
  }
}

// The shortest text that reads back as the same number.
std::string ToText(FormatValue number);

// The text with its letters A to Z in small.
std::string LowerCase(std::string_view text);

// The number with a point or an exponent that the whole text is: infinite beyond all bounds, NAN if it is
// none.
double ToFraction(std::string_view text);

// The number that the whole text is, with a sign or without, or none: no blanks, no commas, nothing out of
// range.
template <class T>
std::optional<T> ToNumber(std::string_view text);
extern template std::optional<int> ToNumber<int>(std::string_view);
extern template std::optional<int64_t> ToNumber<int64_t>(std::string_view);
extern template std::optional<uint64_t> ToNumber<uint64_t>(std::string_view);
extern template std::optional<float> ToNumber<float>(std::string_view);
extern template std::optional<double> ToNumber<double>(std::string_view);

}  // namespace engine
