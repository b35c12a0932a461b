#include "engine/value.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <nlohmann/json.hpp>

#include "engine/format.h"
#include "engine/utf8.h"

namespace engine {
namespace {

const Value none;
// Maximum depth of nested values. Our own files have fewer than 20 levels, but data from outside could be so
// deep that the stack overflows.
constexpr size_t MaxDepth = 200;

// Half of a surrogate pair. JSON can escape characters beyond 0xFFFF as such pairs.
enum class Surrogate { None, High, Low };

Surrogate SurrogateAt(std::string_view text, size_t at) {
  if (at + 6 > text.size() || text.substr(at, 2) != "\\u") return Surrogate::None;
  unsigned code = 0;
  std::from_chars(&text[at + 2], &text[at + 2] + 4, code, 16);
  return code >> 10 == 0x36 ? Surrogate::High : code >> 10 == 0x37 ? Surrogate::Low : Surrogate::None;
}

// Repairs errors that occur in text from other players and that the parser rejects. Invalid bytes and
// unpaired surrogates become ReplacementCharacter. Both can be left over when text is cut to a fixed length.
// Numbers that are too large become null.
std::string RepairJson(std::string_view text) {
  std::string repaired;
  bool quoted = false;
  for (size_t at = 0, begin = 0; at < text.size(); begin = at) {
    const char32_t letter = NextCodePoint(text, at);
    bool isHalf = letter == ReplacementCharacter;
    if (letter == '"') {
      quoted = !quoted;
    } else if (letter == '\\') {
      const Surrogate half = SurrogateAt(text, begin);
      const bool isPair = half == Surrogate::High && SurrogateAt(text, begin + 6) == Surrogate::Low;
      isHalf = half != Surrogate::None && !isPair;
      at = begin + (isPair ? 12 : isHalf ? 6 : 2);
    } else if (!quoted && (letter == '-' || (letter >= '0' && letter <= '9'))) {
      at = std::min(text.find_first_not_of("0123456789.eE+-", begin), text.size());
      if (std::isinf(ToDouble(text.substr(begin, at - begin)))) {
        repaired += "null";
        continue;
      }
    }
    if (isHalf)
      AppendCodePoint(repaired, ReplacementCharacter);
    else
      repaired += text.substr(begin, at - begin);
  }
  return repaired;
}

}  // namespace

// Builds the value from the parser's events. Rejects duplicate members, and replaces values that are nested
// too deeply with null.
class ValueBuilder {
 public:
  using number_integer_t = nlohmann::json::number_integer_t;
  using number_unsigned_t = nlohmann::json::number_unsigned_t;
  using number_float_t = nlohmann::json::number_float_t;
  using string_t = nlohmann::json::string_t;
  using binary_t = nlohmann::json::binary_t;

  bool null() { return Put({}); }
  bool boolean(bool value) { return Put(value); }
  bool number_integer(number_integer_t value) { return Put(double(value)); }
  bool number_unsigned(number_unsigned_t value) { return Put(double(value)); }
  bool number_float(number_float_t value, const string_t&) { return Put(value); }
  bool string(string_t& value) { return Put(std::move(value)); }
  bool binary(binary_t&) { return false; }
  bool start_object(size_t) { return Open(Value::Object()); }
  bool start_array(size_t) { return Open(Value::List()); }
  bool end_object() {
    if (!_tooDeep) RejectDuplicates(_open.back());
    return Close();
  }
  bool end_array() { return Close(); }
  bool key(string_t& name) {
    if (!_tooDeep) _keys.back() = std::move(name);
    return true;
  }
  // Removes the invalid text from the error message, because it may be private and doesn't belong in a log.
  bool parse_error(size_t, const std::string&, const nlohmann::json::exception& error) {
    std::string what = error.what();
    what = what.substr(0, what.find("; last read"));
    const size_t at = what.find("at line");
    throw ValueError(at == what.npos ? what : what.substr(at));
  }

  Value Result;

 private:
  // Throws a ValueError if two members have the same name. Sorts the names first, because comparing each pair
  // would take too long for large objects.
  static void RejectDuplicates(const Value& object) {
    std::vector<std::string_view> names;
    for (const Value::Member& member : object._members) names.push_back(member.first);
    std::sort(names.begin(), names.end());
    const auto duplicate = std::adjacent_find(names.begin(), names.end());
    if (duplicate != names.end())
      throw ValueError("\"" + std::string(*duplicate) + "\" appears twice in one object");
  }
  bool Open(Value value) {
    if (_open.size() == MaxDepth) {
      ++_tooDeep;
      return true;
    }
    _open.push_back(std::move(value));
    _keys.emplace_back();
    return true;
  }
  bool Close() {
    if (_tooDeep) {
      --_tooDeep;
      return _tooDeep || Put({});
    }
    Value value = std::move(_open.back());
    _open.pop_back();
    _keys.pop_back();
    return Put(std::move(value));
  }
  bool Put(Value value) {
    if (_tooDeep) return true;
    if (_open.empty()) {
      Result = std::move(value);
    } else if (_open.back().IsObject()) {
      _open.back()._members.emplace_back(std::move(_keys.back()), std::move(value));
    } else {
      _open.back()._items.push_back(std::move(value));
    }
    return true;
  }

  std::vector<Value> _open;
  std::vector<std::string> _keys;
  size_t _tooDeep = 0;  // number of open levels beyond MaxDepth
};

Value Value::Parse(std::string_view text) {
  const auto read = [](std::string_view from) {
    ValueBuilder builder;
    nlohmann::json::sax_parse(from.begin(), from.end(), &builder, nlohmann::json::input_format_t::json, true,
                              true);
    return std::move(builder.Result);
  };
  try {
    return read(text);
  } catch (const ValueError&) {
    const std::string repaired = RepairJson(text);
    if (repaired == text) throw;
    return read(repaired);
  }
}

Value Value::Object(std::initializer_list<std::pair<const char*, Value>> members) {
  Value object(Type::Object);
  for (const auto& [name, value] : members) object.Set(name, value);
  return object;
}

std::string Value::Text() const {
  switch (_type) {
    case Type::Null:
      return "null";
    case Type::Bool:
      return _number != 0 ? "true" : "false";
    case Type::Number: {
      char digits[32], *end = digits + sizeof digits;
      // Writes whole numbers without an exponent, because other parsers don't accept 1e+05 as a whole number.
      const bool whole = std::abs(_number) < 0x1p53 && _number == std::floor(_number);
      return {digits, whole ? std::to_chars(digits, end, int64_t(_number)).ptr
                            : std::to_chars(digits, end, _number).ptr};
    }
    case Type::String:
      return nlohmann::json(_text).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
    case Type::List: {
      std::string text = "[";
      for (const Value& item : _items) text += (text.size() > 1 ? "," : "") + item.Text();
      return text + "]";
    }
    case Type::Object:
      break;
  }
  std::string text = "{";
  for (const auto& [name, value] : _members)
    text += (text.size() > 1 ? "," : "") + Value(name).Text() + ":" + value.Text();
  return text + "}";
}

const Value* Value::Find(std::string_view name) const {
  for (const Member& member : _members)
    if (member.first == name) return &member.second;
  return nullptr;
}

const Value& Value::operator[](std::string_view name) const {
  const Value* found = Find(name);
  return found ? *found : none;
}

const Value& Value::operator[](size_t index) const { return index < _items.size() ? _items[index] : none; }

Value& Value::Set(std::string name, Value value) {
  if (!IsObject()) *this = Object();
  for (Member& member : _members)
    if (member.first == name) return member.second = std::move(value);
  return _members.emplace_back(std::move(name), std::move(value)).second;
}

Value& Value::Push(Value value) {
  if (!IsList()) *this = List();
  return _items.emplace_back(std::move(value));
}

void Value::Merge(const Value& other) {
  if (!IsObject() || !other.IsObject()) {
    *this = other;
    return;
  }
  for (const auto& [name, value] : other._members) {
    auto own =
        std::find_if(_members.begin(), _members.end(), [&](const Member& m) { return m.first == name; });
    if (own == _members.end()) {
      _members.emplace_back(name, value);
    } else {
      own->second.Merge(value);
    }
  }
}

}  // namespace engine
