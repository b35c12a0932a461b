// What goes into the database and comes out of it.
#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace game {

// The value of one column or parameter: a whole number, a fraction, a text, or nothing at all (NULL).
class DbValue {
 public:
  DbValue() = default;
  DbValue(std::nullopt_t) {}
  template <std::integral T>
  DbValue(T value) : _value(int64_t(value)) {}
  DbValue(double value) : _value(value) {}
  DbValue(std::string text) : _value(std::move(text)) {}
  DbValue(std::string_view text) : _value(std::string(text)) {}
  DbValue(const char* text) : _value(std::string(text)) {}
  template <class T>
  DbValue(const std::optional<T>& value) {
    if (value) *this = DbValue(*value);
  }

  bool IsNull() const { return _value.index() == 0; }
  // The whole number, or 0 when it is something else.
  int64_t AsInt64() const;
  // The same as a 32-bit number; what is beyond its range becomes the nearest one.
  int AsInt() const;
  // The text, or none when it is something else.
  std::optional<std::string> AsText() const;

  // Reads the value into a field of a stored record.
  void Read(int& field) const { field = AsInt(); }
  void Read(int64_t& field) const { field = AsInt64(); }
  void Read(std::string& field) const { field = AsText().value_or(""); }

  bool operator==(const DbValue&) const = default;

  const std::variant<std::monostate, int64_t, double, std::string>& Variant() const { return _value; }

 private:
  std::variant<std::monostate, int64_t, double, std::string> _value;
};

// One row of a result, its values in the order of the columns that were asked for.
using DataRow = std::vector<DbValue>;
// All rows of a result.
using DataTable = std::vector<DataRow>;

}  // namespace game
