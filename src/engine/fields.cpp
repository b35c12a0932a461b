#include "engine/fields.h"

#include <algorithm>
#include <charconv>

#include "engine/template.h"

namespace engine {

bool ReadField(const Value& value, bool& field) {
  field = value.AsBool();
  return value.IsBool();
}

bool ReadField(const Value& value, int& field) {
  const double number = value.AsNumber();
  field = int(std::clamp(number, -2147483648.0, 2147483647.0));
  return value.IsNumber() && double(field) == number;
}

bool ReadField(const Value& value, float& field) {
  field = float(value.AsNumber());
  return value.IsNumber();
}

bool ReadField(const Value& value, std::string& field) {
  field = value.AsString();
  return value.IsString();
}

bool ReadField(const Value& value, Vec2& field) {
  return value.Size() == 2 && ReadField(value[0], field.x) && ReadField(value[1], field.y);
}

bool ReadField(const Value& value, Vec3& field) {
  if (value.Size() < 2 || value.Size() > 3) return false;
  field.z = 0;
  return ReadField(value[0], field.x) && ReadField(value[1], field.y) &&
         (value.Size() == 2 || ReadField(value[2], field.z));
}

bool ReadField(const Value& value, Color& field) {
  const std::string& text = value.AsString();
  if (text.empty() || text[0] != '#' || (text.size() != 7 && text.size() != 9)) return false;
  unsigned number = 0;
  const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), number, 16);
  if (error != std::errc() || end != text.data() + text.size()) return false;
  if (text.size() == 7) number = number << 8 | 0xFF;
  const auto channel = [&](int shift) { return float(number >> shift & 0xFF) / 255.0f; };
  field = {channel(24), channel(16), channel(8), channel(0)};
  return true;
}

bool ReadField(const Value& value, const Template*& field) {
  field = value.IsString() ? Template::Find(value.AsString()) : nullptr;
  return field != nullptr;
}

const Value* Fields::FindValue(std::string_view name) {
  const Value* found = _values ? _values->Find(name) : nullptr;
  if (found) _knownValues.push_back(found);
  return found;
}

bool Fields::IsWantedAction(std::string_view name) { return !_wantedAction.empty() && name == _wantedAction; }

void Fields::AddError(std::string_view name, std::string message) {
  if (!_errors) return;
  const ComponentClass* kind = ComponentClass::Of(*_component);
  const std::string owner = kind ? std::string(kind->Name) : "?";
  _errors->push_back(_component->Host().Path() + " " + owner + "." + std::string(name) + ": " + message);
}

void Fields::ReportUnknownFields(std::string_view within) {
  for (const auto& [name, value] : _values->Members())
    if (std::find(_knownValues.begin(), _knownValues.end(), &value) == _knownValues.end())
      AddError(within.empty() ? name : std::string(within) + "." + name, "unknown field");
}

Node* Fields::FindNode(const Value& value, std::string_view name) {
  if (value.IsNull()) return nullptr;
  Node* found = value.IsString() ? _component->Host().Find(value.AsString()) : nullptr;
  if (!found) AddError(name, "no such node: " + value.Text());
  return found;
}

Action FindAction(const Node& from, std::string_view name) {
  const size_t dot = name.find('.');
  if (dot == name.npos) return {};
  const std::string_view className = name.substr(0, dot), actionName = name.substr(dot + 1);
  for (const Node* node = &from; node; node = node->Parent()) {
    for (auto& component : node->Components()) {
      const ComponentClass* own = ComponentClass::Of(*component);
      if (!own || own->Name != className) continue;
      Fields search(*component, actionName);
      component->Describe(search);
      return search._foundAction ? Action(*component, std::move(search._foundAction)) : Action();
    }
  }
  return {};
}

}  // namespace engine
