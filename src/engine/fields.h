// Fields and actions that a component declares in Describe, so that templates can use them.
#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/math.h"
#include "engine/node.h"
#include "engine/object.h"
#include "engine/value.h"

namespace engine {

class Template;

// Reads a value into a field. Returns false if the value isn't valid for the field's type. To support another
// type, overload this function in that type's namespace. Enumerations are read by name and need EnumNames
// (enum_names.h).
bool ReadField(const Value& value, bool& field);
bool ReadField(const Value& value, int& field);
bool ReadField(const Value& value, float& field);
bool ReadField(const Value& value, std::string& field);
bool ReadField(const Value& value, Vec2& field);
bool ReadField(const Value& value, Vec3& field);             // two or three numbers
bool ReadField(const Value& value, Color& field);            // "#RRGGBB" or "#RRGGBBAA"
bool ReadField(const Value& value, const Template*& field);  // by name

template <class E>
  requires std::is_enum_v<E>
bool ReadField(const Value& value, E& field) {
  const auto names = EnumNames(E());
  const auto found = std::find(names.begin(), names.end(), value.AsString());
  if (found == names.end() || found->empty()) return false;
  field = static_cast<E>(found - names.begin());
  return true;
}

// An action named in a template ("click": "QuitDialog.YesClicked"). It does nothing once its owner is gone.
class Action {
 public:
  Action() = default;
  Action(std::function<void()> run) : _run(std::move(run)) {}
  Action(Object& owner, std::function<void()> run) : _run(std::move(run)), _owner(&owner), _hasOwner(true) {}
  void operator()() const {
    if (_run && (!_hasOwner || _owner)) _run();
  }
  explicit operator bool() const { return _run && (!_hasOwner || _owner); }

 private:
  std::function<void()> _run;
  Link<Object> _owner;
  bool _hasOwner = false;
};

// Finds the action with this name ("Class.Name") in the nearest component of that class, on the node itself
// or on an ancestor. Returns an empty action if there is none.
Action FindAction(const Node& from, std::string_view name);

class Fields {
 public:
  // Declares a field, and sets it if the template contains a value for it. The field can be a plain value, a
  // Ref or Link to a node or component, an Action, a record with its own `void Describe(Fields&)`, or a
  // vector of any of these. Templates refer to nodes by path ("Header/Title") and to actions by name
  // ("Class.Name").
  template <class T>
  void operator()(std::string_view name, T& field) {
    if (const Value* value = FindValue(name)) Read(*value, field, name);
  }
  // Declares an action that template files can refer to as "Class.Name".
  template <class F>
  void Action(std::string_view name, F run) {
    if (IsWantedAction(name)) _foundAction = std::function<void()>(std::move(run));
  }

 private:
  friend class Template;
  friend struct TemplateReader;
  friend engine::Action FindAction(const Node&, std::string_view);

  Fields(Component& component, const Value& values, std::vector<std::string>& errors)
      : _component(&component), _values(&values), _errors(&errors) {}
  Fields(Component& component, std::string_view wantedAction)
      : _component(&component), _wantedAction(wantedAction) {}

  const Value* FindValue(std::string_view name);
  bool IsWantedAction(std::string_view name);
  void AddError(std::string_view name, std::string message);
  Node* FindNode(const Value& value, std::string_view name);

  template <class T>
  void Read(const Value& value, T& field, std::string_view name) {
    if constexpr (requires { field.Describe(*this); }) {
      Fields inner(*_component, value, *_errors);
      field.Describe(inner);
      inner.ReportUnknownFields(name);
    } else if (!ReadField(value, field)) {
      AddError(name, "invalid value: " + value.Text());
    }
  }
  void Read(const Value& value, engine::Action& field, std::string_view name) {
    field = FindAction(_component->Host(), value.AsString());
    if (!field) AddError(name, "no such action: " + value.AsString());
  }
  template <class T>
  void Read(const Value& value, Ref<T>& field, std::string_view name) {
    field = FindReference<T>(value, name);
  }
  template <class T>
  void Read(const Value& value, Link<T>& field, std::string_view name) {
    field = FindReference<T>(value, name);
  }
  template <class T>
  void Read(const Value& value, std::vector<T>& field, std::string_view name) {
    if (!value.IsList()) return AddError(name, "expected a list: " + value.Text());
    field.clear();
    for (const Value& item : value.Items()) {
      T element{};
      Read(item, element, name);
      field.push_back(std::move(element));
    }
  }
  template <class T>
  T* FindReference(const Value& value, std::string_view name) {
    Node* node = FindNode(value, name);
    if (!node) return nullptr;
    if constexpr (std::is_same_v<T, Node>) {
      return node;
    } else {
      T* component = node->Get<T>();
      if (!component) AddError(name, "no component of that class on \"" + value.AsString() + "\"");
      return component;
    }
  }
  void ReportUnknownFields(std::string_view within);

  Component* _component;
  const Value* _values = nullptr;
  std::vector<std::string>* _errors = nullptr;
  std::vector<const Value*> _knownValues;
  std::string_view _wantedAction;
  std::function<void()> _foundAction;
};

}  // namespace engine
