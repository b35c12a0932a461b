// Writes records as JSON objects, for analytics.
#pragma once

#include <concepts>
#include <string>
#include <utility>

#include "engine/value.h"

namespace game {

// Builds a JSON object from a record. Each record has a function that passes its members:
//   void Write(JsonObject& json) const { json("coin", coin)("gifts", gifts); }
// The object keeps this order. Nested records become nested objects.
class JsonObject {
 public:
  JsonObject() : _object(engine::Value::Object()) {}

  JsonObject& operator()(const char* name, const std::string& text) { return Set(name, text); }
  JsonObject& operator()(const char* name, std::integral auto number) { return Set(name, double(number)); }
  JsonObject& operator()(const char* name, const engine::Value& value) { return Set(name, value); }
  template <class Record>
    requires requires(const Record& record, JsonObject& json) { record.Write(json); }
  JsonObject& operator()(const char* name, const Record& record) {
    JsonObject inner;
    record.Write(inner);
    return Set(name, std::move(inner._object));
  }

  std::string Text() const { return _object.Text(); }

 private:
  JsonObject& Set(const char* name, engine::Value value) {
    _object.Set(name, std::move(value));
    return *this;
  }

  engine::Value _object;
};

}  // namespace game
