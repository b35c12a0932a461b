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

// Writes whole numbers without an exponent, because other parsers don't accept 1e+05 as a whole number.
std::string NumberText(double number) {
  char digits[32], *end = digits + sizeof digits;
  const bool isWhole = std::abs(number) < 0x1p53 && number == std::floor(number);
  return {digits,
          isWhole ? std::to_chars(digits, end, int64_t(number)).ptr : std::to_chars(digits, end, number).ptr};
}

// Half of a surrogate pair. JSON can escape characters beyond 0xFFFF as such pairs: "\uD83D\uDE00".
enum class Surrogate { None, High, Low };
constexpr size_t EscapeLength = 6;  // of one half

Surrogate SurrogateAt(std::string_view text, size_t at) {
  if (at + EscapeLength > text.size() || text.substr(at, 2) != "\\u") return Surrogate::None;
  unsigned code = 0;
  std::from_chars(&text[at + 2], &text[at + 2] + 4, code, 16);
  if (code >= 0xD800 && code < 0xDC00) return Surrogate::High;
  return code >= 0xDC00 && code < 0xE000 ? Surrogate::Low : Surrogate::None;
}

// Copies the escape sequence at the byte `at`, which is a backslash. Half a surrogate pair becomes
// ReplacementCharacter. Returns the end of the sequence.
size_t RepairEscape(std::string_view text, size_t at, std::string& repaired) {
  const Surrogate first = SurrogateAt(text, at);
  const bool isPair = first == Surrogate::High && SurrogateAt(text, at + EscapeLength) == Surrogate::Low;
  if (first != Surrogate::None && !isPair) {
    AppendCodePoint(repaired, ReplacementCharacter);
    return at + EscapeLength;
  }
  const size_t end = std::min(at + (isPair ? 2 * EscapeLength : 2), text.size());
  repaired += text.substr(at, end - at);
  return end;
}

// Copies the number at the byte `at`, or null if the number is too large. Returns its end.
size_t RepairNumber(std::string_view text, size_t at, std::string& repaired) {
  const size_t end = std::min(text.find_first_not_of("0123456789.eE+-", at), text.size());
  const std::string_view number = text.substr(at, end - at);
  repaired += std::isinf(ToDouble(number)) ? "null" : number;
  return end;
}

// Repairs errors that occur in text from other players and that the parser rejects. Invalid bytes and
// unpaired surrogates become ReplacementCharacter. Both can be left over when text is cut to a fixed length.
// Numbers that are too large become null.
std::string RepairJson(std::string_view text) {
  std::string repaired;
  bool isInString = false;
  for (size_t at = 0; at < text.size();) {
    const size_t begin = at;
    const char32_t letter = NextCodePoint(text, at);
    if (letter == '"') isInString = !isInString;
    if (letter == '\\')
      at = RepairEscape(text, begin, repaired);
    else if (!isInString && (letter == '-' || (letter >= '0' && letter <= '9')))
      at = RepairNumber(text, begin, repaired);
    else
      AppendCodePoint(repaired, letter);  // for invalid bytes, NextCodePoint returns ReplacementCharacter
  }
  return repaired;
}

}  // namespace

// Builds the value from the parser's events. Rejects duplicate members, and replaces values that are nested
// too deeply with null. The functions return true to let the parser continue.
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
  // Begins a list or an object. Those that are nested too deeply are only counted.
  bool Open(Value value) {
    if (_open.size() == MaxDepth) {
      ++_tooDeep;
    } else {
      _open.push_back(std::move(value));
      _keys.emplace_back();
    }
    return true;
  }
  // Ends the innermost list or object, and adds it to the one around it.
  bool Close() {
    if (_tooDeep > 0) {
      --_tooDeep;
      if (_tooDeep > 0) return true;
      return Put({});  // null in place of the outermost value that is too deep
    }
    Value value = std::move(_open.back());
    _open.pop_back();
    _keys.pop_back();
    return Put(std::move(value));
  }
  // Adds a complete value to the innermost list or object.
  bool Put(Value value) {
    if (_tooDeep > 0) return true;
    if (_open.empty()) {
      Result = std::move(value);
    } else if (_open.back().IsObject()) {
      _open.back()._members.emplace_back(std::move(_keys.back()), std::move(value));
    } else {
      _open.back()._items.push_back(std::move(value));
    }
    return true;
  }

  std::vector<Value> _open;        // lists and objects that haven't ended, the innermost last
  std::vector<std::string> _keys;  // for each of them, the name of its next member
  size_t _tooDeep = 0;             // number of open levels beyond MaxDepth
};

Value Value::Parse(std::string_view text) {
  const auto read = [](std::string_view from) {
    constexpr bool rejectsTrailingText = true, ignoresComments = true;
    ValueBuilder builder;
    nlohmann::json::sax_parse(from.begin(), from.end(), &builder, nlohmann::json::input_format_t::json,
                              rejectsTrailingText, ignoresComments);
    return std::move(builder.Result);
  };
  try {
    return read(text);
  } catch (const ValueError&) {
    // Tries again without invalid characters and numbers, if there are any.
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
      break;
    case Type::Bool:
      return _number != 0 ? "true" : "false";
    case Type::Number:
      return NumberText(_number);
    case Type::String:
      return nlohmann::json(_text).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
    case Type::List: {
      std::string text = "[";
      for (const Value& item : _items) text += (text.size() > 1 ? "," : "") + item.Text();
      return text + "]";
    }
    case Type::Object: {
      std::string text = "{";
      for (const auto& [name, value] : _members)
        text += (text.size() > 1 ? "," : "") + Value(name).Text() + ":" + value.Text();
      return text + "}";
    }
  }
  return "null";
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
