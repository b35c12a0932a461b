// Values that are passed to SQL statements or returned by them.
#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace game {

// The value of a column or parameter: an integer, a floating-point number, a string or null.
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
  // Returns the integer, or 0 if the value has another type.
  int64_t AsInt64() const;
  // Returns the integer, limited to the range of 32 bits.
  int AsInt() const;
  // Returns the string, or none if the value has another type.
  std::optional<std::string> AsText() const;

  // Copy the value into a field of a record.
  void Read(int& field) const { field = AsInt(); }
  void Read(int64_t& field) const { field = AsInt64(); }
  void Read(std::string& field) const { field = AsText().value_or(""); }

  bool operator==(const DbValue&) const = default;

  const std::variant<std::monostate, int64_t, double, std::string>& Variant() const { return _value; }

 private:
  std::variant<std::monostate, int64_t, double, std::string> _value;
};

// One row of a query result, with the values in the order of the queried columns.
using DataRow = std::vector<DbValue>;
// All rows of a query result.
using DataTable = std::vector<DataRow>;

}  // namespace game
