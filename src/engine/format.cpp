#include "engine/format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <locale>

#include "engine/number_separators.h"

namespace engine {
namespace {

template <class T, class... Options>
std::string Digits(T value, Options... options) {
  char buffer[400];  // without an exponent, a double has up to 309 digits before the point
  const auto [end, error] = std::to_chars(buffer, buffer + sizeof buffer, value, options...);
  return error == std::errc() ? std::string(buffer, end) : std::string();
}

template <class T>
std::string FormatPlain(T value) {
  if constexpr (std::is_floating_point_v<T>) {
    if (value == 0) return "0";  // never "-0"
  }
  return Digits(value);
}

template <class T>
std::string FormatFixed(T value, int decimals) {
  if constexpr (std::is_floating_point_v<T>) {
    std::string text = Digits(value, std::chars_format::fixed, decimals);
    if (text.starts_with('-') && text.find_first_not_of("-0.") == std::string::npos) text.erase(0, 1);
    return text;
  } else {
    std::string text = Digits(value);
    if (decimals > 0) text.append(1, '.').append(size_t(decimals), '0');
    return text;
  }
}

size_t IntegerEnd(const std::string& text) { return std::min(text.find('.'), text.size()); }

// Inserts thousands separators and replaces the decimal point, following the conventions of the player's
// language.
void GroupThousands(std::string& text) {
  const size_t first = text.starts_with('-') ? 1 : 0, end = IntegerEnd(text);
  if (end < text.size()) text.replace(end, 1, Separators->Decimals);
  for (size_t at = end; at > first + 3;) text.insert(at -= 3, Separators->Thousands);
}

void PadInteger(std::string& text, size_t digits) {
  const size_t first = text.starts_with('-') ? 1 : 0;
  const size_t have = IntegerEnd(text) - first;
  if (have < digits) text.insert(first, digits - have, '0');
}

// Format of a number, such as "n2" (thousands separators and two decimals) or "00.0" (at least two digits
// before the point, and exactly one after it).
struct NumberFormat {
  bool Thousands = false;
  size_t MinIntegerDigits = 1;
  int Decimals = 0;
};

constexpr int MaxFormatDigits = 20;

// Reads a format such as "n2". The number of decimals is 2 if it is missing.
std::optional<NumberFormat> ReadThousandsFormat(std::string_view spec) {
  const int decimals = spec.size() == 1 ? 2 : ToNumber<int>(spec.substr(1)).value_or(-1);
  if (decimals < 0 || decimals > MaxFormatDigits) return {};
  return NumberFormat{.Thousands = true, .Decimals = decimals};
}

// Reads a format such as "00.0", which stands for digits.
std::optional<NumberFormat> ReadDigitFormat(std::string_view spec) {
  const auto areZeros = [](std::string_view part) { return part.find_first_not_of('0') == part.npos; };
  const std::string_view integer = spec.substr(0, spec.find('.'));
  const std::string_view decimals = spec.substr(std::min(integer.size() + 1, spec.size()));
  if (integer.empty() || spec.size() > MaxFormatDigits || !areZeros(integer) || !areZeros(decimals))
    return {};
  return NumberFormat{.MinIntegerDigits = integer.size(), .Decimals = int(decimals.size())};
}

std::optional<NumberFormat> ReadNumberFormat(std::string_view spec) {
  const bool hasThousands = spec.starts_with('n') || spec.starts_with('N');
  return hasThousands ? ReadThousandsFormat(spec) : ReadDigitFormat(spec);
}

template <class T>
std::string FormatNumber(T value, std::string_view spec) {
  if constexpr (std::is_floating_point_v<T>) {
    if (!std::isfinite(value)) return Digits(value);
  }
  const auto format = ReadNumberFormat(spec);
  if (!format) return FormatPlain(value);
  std::string text = FormatFixed(value, format->Decimals);
  PadInteger(text, format->MinIntegerDigits);
  if (format->Thousands) GroupThousands(text);
  return text;
}

// A placeholder in a pattern, such as "{1:00}".
struct Placeholder {
  size_t Length = 0, Index = 0;
  std::string_view FormatSpec;
};

// Reads the placeholder at the beginning of the text, which starts with its opening brace.
std::optional<Placeholder> ReadPlaceholder(std::string_view text) {
  const size_t end = text.find('}');
  if (end == text.npos) return {};
  const std::string_view inside = text.substr(1, end - 1);
  const size_t colon = std::min(inside.find(':'), inside.size());
  const auto index = ToNumber<uint64_t>(inside.substr(0, colon));
  if (!index) return {};
  return Placeholder{end + 1, size_t(*index), inside.substr(std::min(colon + 1, inside.size()))};
}

}  // namespace

void FormatValue::AppendTo(std::string& text, std::string_view spec) const {
  std::visit(
      [&]<class T>(const T& value) {
        if constexpr (std::is_same_v<T, std::string_view>)
          text += value;
        else if constexpr (std::is_same_v<T, bool>)
          text += value ? "True" : "False";
        else
          text += spec.empty() ? FormatPlain(value) : FormatNumber(value, spec);
      },
      _value);
}

std::string FormatList(std::string_view pattern, std::span<const FormatValue> values) {
  std::string text;
  text.reserve(pattern.size() + 16 * values.size());
  for (size_t at = 0; at < pattern.size();) {
    const std::string_view rest = pattern.substr(at);
    if (rest.starts_with("{{") || rest.starts_with("}}")) {
      text += rest[0];
      at += 2;
      continue;
    }
    const auto placeholder = rest[0] == '{' ? ReadPlaceholder(rest) : std::nullopt;
    if (placeholder && placeholder->Index < values.size()) {
      values[placeholder->Index].AppendTo(text, placeholder->FormatSpec);
      at += placeholder->Length;
    } else {
      text += rest[0];
      ++at;
    }
  }
  return text;
}

std::string ToText(FormatValue number) {
  std::string text;
  number.AppendTo(text);
  return text;
}

std::string LowerCaseAscii(std::string_view text) {
  std::string lower(text);
  for (char& letter : lower)
    if (letter >= 'A' && letter <= 'Z') letter = char(letter - 'A' + 'a');
  return lower;
}

// Parses the number with strtod_l, because on some phones, std::from_chars only supports whole numbers.
double ToDouble(std::string_view text) {
  static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr);
  if (text.starts_with('+') || text.find_first_not_of("0123456789.eE+-") != text.npos) return NAN;
  const std::string digits(text);
  char* end = nullptr;
  const double number = strtod_l(digits.c_str(), &end, plain);
  return text.empty() || *end ? NAN : number;
}

template <class T>
std::optional<T> ToNumber(std::string_view text) {
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  if constexpr (std::is_floating_point_v<T>) {
    const double number = ToDouble(text);
    if (std::abs(number) <= std::numeric_limits<T>::max()) return T(number);
    return {};
  } else {
    T number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return number;
  }
}
template std::optional<int> ToNumber<int>(std::string_view);
template std::optional<int64_t> ToNumber<int64_t>(std::string_view);
template std::optional<uint64_t> ToNumber<uint64_t>(std::string_view);
template std::optional<float> ToNumber<float>(std::string_view);
template std::optional<double> ToNumber<double>(std::string_view);

}  // namespace engine
