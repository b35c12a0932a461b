// Reads the members of a JSON object into plain records: clips, effects and other files of our own.
#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/fields.h"
#include "engine/value.h"

namespace engine {

// Each member is read once; what doesn't fit, and at the end what nobody asked for, throws a ValueError that
// names the place.
class Record {
 public:
  Record(const Value& value, std::string where) : _value(value), _where(std::move(where)) {
    if (!value.IsObject()) throw ValueError(_where + ": an object is wanted: " + value.Text());
  }

  // Reads a member when it is there, and tells whether it is.
  template <class T>
  bool operator()(std::string_view name, T& field) {
    const Value* member = Find(name);
    if (member && !Read(*member, field)) Fail(name, "this value doesn't fit: " + member->Text());
    return member;
  }
  // A member to be read by other means, or none.
  const Value* Find(std::string_view name) {
    _known.push_back(name);
    return _value.Find(name);
  }
  [[noreturn]] void Fail(std::string_view name, const std::string& what) const {
    throw ValueError(_where + "." + std::string(name) + ": " + what);
  }
  // To be called when all members were asked for.
  void End() const {
    for (const auto& [name, value] : _value.Members())
      if (std::ranges::find(_known, name) == _known.end()) Fail(name, "unknown member");
  }

 private:
  template <class T>
  static bool Read(const Value& value, T& field) {
    return ReadField(value, field);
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
  std::string _where;
  std::vector<std::string_view> _known;
};

}  // namespace engine
