// JSON values. Members keep their order, and files may contain comments.
#pragma once

#include <initializer_list>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// Error in a JSON text. For a syntax error, the message contains the line and column.
struct ValueError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

class Value {
 public:
  enum class Type : unsigned char { Null, Bool, Number, String, List, Object };
  using Member = std::pair<std::string, Value>;

  Value() = default;
  Value(bool value) : _type(Type::Bool), _number(value) {}
  Value(double value) : _type(Type::Number), _number(value) {}
  Value(int value) : Value(double(value)) {}
  Value(std::string value) : _type(Type::String), _text(std::move(value)) {}
  Value(const char* value) : Value(std::string(value)) {}
  static Value List() { return Value(Type::List); }
  // Creates an object with these members, in this order.
  static Value Object(std::initializer_list<std::pair<const char*, Value>> members = {});

  // Parses JSON. Throws a ValueError for a syntax error, a duplicate member, or text after the end. Tolerates
  // some other errors, so that text by another player can't make the whole document unreadable: invalid bytes
  // and half a surrogate pair become U+FFFD, and numbers that are too large and values deeper than 200 levels
  // become null.
  static Value Parse(std::string_view text);
  // Returns the value as one line of JSON. Members keep their order.
  std::string Text() const;

  Type Kind() const { return _type; }
  bool IsNull() const { return _type == Type::Null; }
  bool IsObject() const { return _type == Type::Object; }
  bool IsList() const { return _type == Type::List; }
  bool IsString() const { return _type == Type::String; }
  bool IsNumber() const { return _type == Type::Number; }
  bool IsBool() const { return _type == Type::Bool; }

  // Return the value if it has this type, otherwise the fallback.
  bool AsBool(bool fallback = false) const { return IsBool() ? _number != 0 : fallback; }
  double AsNumber(double fallback = 0) const { return IsNumber() ? _number : fallback; }
  const std::string& AsString() const { return _text; }  // empty if it isn't a string

  // Return a member of an object or an element of a list, or a null value if there is none.
  const Value& operator[](std::string_view name) const;
  const Value& operator[](size_t index) const;
  const Value* Find(std::string_view name) const;
  size_t Size() const { return IsObject() ? _members.size() : _items.size(); }
  const std::vector<Member>& Members() const& { return _members; }
  const std::vector<Value>& Items() const& { return _items; }
  // These overloads move the elements out of a temporary value, so that a loop can safely iterate over them.
  std::vector<Member> Members() && { return std::move(_members); }
  std::vector<Value> Items() && { return std::move(_items); }

  // Add a value to an object or a list, and return it. If the object already has a member with this name, Set
  // replaces its value in place.
  Value& Set(std::string name, Value value);
  Value& Push(Value value);
  // Adds the members of another object, or replaces existing ones. Nested objects are merged in the same way.
  void Merge(const Value& other);

 private:
  explicit Value(Type type) : _type(type) {}
  friend class ValueBuilder;

  Type _type = Type::Null;
  double _number = 0;
  std::string _text;
  std::vector<Value> _items;
  std::vector<Member> _members;
};

}  // namespace engine
