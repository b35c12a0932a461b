// Formats values as text, and parses numbers. The device's language has no effect on the results.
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

// A value that replaces a placeholder in a pattern: a number, a bool, a string or an enumeration. Strings
// aren't copied, so a FormatValue must not outlive the string.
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
  // An enumeration value is formatted as its name if the enumeration has EnumNames, otherwise as its number.
  template <class E>
    requires std::is_enum_v<E>
  FormatValue(E value) : _value(int64_t(value)) {
    if constexpr (requires { EnumNames(value); }) {
      const auto names = EnumNames(value);
      const size_t index = size_t(value);
      if (index < names.size() && !names[index].empty()) _value = names[index];
    }
  }

  // Appends the value to the text. `spec`: the part of a placeholder after its colon, such as "n0".
  void AppendTo(std::string& text, std::string_view spec = {}) const;

 private:
  std::variant<int64_t, uint64_t, float, double, bool, std::string_view> _value;
};

// Replaces the placeholders in the pattern with the values:
//   {0}      the first value as it is
//   {0:n0}   with thousands separators and without decimals (n2: with two decimals)
//   {0:00}   with at least two digits
//   {0:0.00} with exactly two decimals
//   {{ }}    the braces themselves
// Invalid placeholders stay as they are. An invalid format after the colon is ignored.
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

// Returns the shortest string that parses to the same number.
std::string ToText(FormatValue number);

std::string LowerCaseAscii(std::string_view text);

// Parses the entire string as a number with an optional decimal point and exponent. Returns infinity if the
// number is too large, and NAN if the string isn't a number.
double ToDouble(std::string_view text);

// Parses the entire string as a number with an optional sign. Returns nothing if the string contains other
// characters, such as spaces or commas, or if the number is out of range.
template <class T>
std::optional<T> ToNumber(std::string_view text);
extern template std::optional<int> ToNumber<int>(std::string_view);
extern template std::optional<int64_t> ToNumber<int64_t>(std::string_view);
extern template std::optional<uint64_t> ToNumber<uint64_t>(std::string_view);
extern template std::optional<float> ToNumber<float>(std::string_view);
extern template std::optional<double> ToNumber<double>(std::string_view);

}  // namespace engine
