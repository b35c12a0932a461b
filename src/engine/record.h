// Converts between plain structs and JSON objects. Asset files such as clips and effects are only read,
// member by member, with a `RecordReader`. Data that the game stores is written and read back with a single
// list of its members:
//   constexpr auto members = [](auto& fields, auto& event) {
//     fields("Id", event.Id);
//     fields("Data", event.Data);
//   };
//   std::string text = engine::WriteRecord(event, members);
//   EventEntity event = engine::ParseRecord<EventEntity>(text, members);
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/fields.h"
#include "engine/format.h"
#include "engine/value.h"

namespace engine {

// Reads the members of an object. If a value is invalid, throws a ValueError that names the member.
class RecordReader {
 public:
  RecordReader(const Value& value, std::string path) : _value(value), _path(std::move(path)) {
    if (!value.IsObject()) throw ValueError(_path + ": expected an object: " + value.Text());
  }

  // Reads a member. Returns false if it is missing.
  template <class T>
  bool operator()(std::string_view name, T& field) {
    const Value* member = Find(name);
    if (member && !Read(*member, field)) Fail(name, "invalid value: " + member->Text());
    return member;
  }
  // Returns the JSON value of a member, for callers that convert it themselves. Returns null if the member is
  // missing.
  const Value* Find(std::string_view name) {
    _known.push_back(name);
    return _value.Find(name);
  }
  [[noreturn]] void Fail(std::string_view name, const std::string& message) const {
    throw ValueError(_path + "." + std::string(name) + ": " + message);
  }
  // Throws if there are unknown members. Must be called after the last member has been read.
  void RejectUnknown() const {
    for (const auto& [name, value] : _value.Members())
      if (std::ranges::find(_known, name) == _known.end()) Fail(name, "unknown member");
  }

 private:
  template <class T>
  static bool Read(const Value& value, T& field) {
    return ReadField(value, field);
  }
  // Reads a large integer. It is stored as a string, because a JSON number would lose its last digits.
  static bool Read(const Value& value, int64_t& field) {
    const auto number = ToNumber<int64_t>(value.AsString());
    field = number.value_or(0);
    return number.has_value();
  }
  template <class T, size_t N>
  static bool Read(const Value& value, std::array<T, N>& field) {
    for (size_t i = 0; i < N; ++i)
      if (!Read(value[i], field[i])) return false;
    return value.Size() == N;
  }
  template <class T>
  static bool Read(const Value& value, std::optional<T>& field) {
    return Read(value, field.emplace());
  }
  template <class T>
  static bool Read(const Value& value, std::vector<T>& field) {
    field.resize(value.Size());
    for (size_t i = 0; i < value.Size(); ++i)
      if (!Read(value[i], field[i])) return false;
    return value.IsList();
  }

  const Value& _value;
  std::string _path;
  std::vector<std::string_view> _known;
};

// Collects the members of an object as JSON, in the format that `RecordReader` reads.
class RecordWriter {
 public:
  template <class T>
  void operator()(std::string_view name, const T& field) {
    _value.Set(std::string(name), ToValue(field));
  }
  template <class T>
  void operator()(std::string_view name, const std::optional<T>& field) {
    if (field) (*this)(name, *field);
  }
  std::string Text() const { return _value.Text(); }

 private:
  template <class T>
  static Value ToValue(const T& field) {
    return field;
  }
  static Value ToValue(int64_t field) { return std::to_string(field); }
  template <class T, size_t N>
  static Value ToValue(const std::array<T, N>& field) {
    Value list = Value::List();
    for (const T& element : field) list.Push(ToValue(element));
    return list;
  }

  Value _value = Value::Object();
};

template <class T, class Members>
std::string WriteRecord(const T& record, const Members& members) {
  RecordWriter writer;
  members(writer, record);
  return writer.Text();
}

// Parses a record. Missing members keep their default values. Throws a ValueError if the text isn't a valid
// record.
template <class T, class Members>
T ParseRecord(std::string_view text, const Members& members) {
  const Value written = Value::Parse(text);
  RecordReader reader(written, "record");
  T record;
  members(reader, record);
  return record;
}

}  // namespace engine
