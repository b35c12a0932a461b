// Behaviour that hangs on a node.
#pragma once

#include <cstdint>
#include <string_view>
#include <type_traits>
#include <typeinfo>

#include "engine/object.h"

namespace engine {

class Fields;
class Node;
class Painter;
class Routine;
class RoutineHandle;

// Base of everything that a node can carry. Override only the hooks that are needed: the loop calls no other.
class Component : public Object {
 public:
  // The node that carries this component. Valid from before OnCreated until after OnDestroyed.
  Node& Host() const { return *_host; }

  // The component's own switch. Switching it does nothing until the node is active.
  bool Enabled() const { return _enabled; }
  void SetEnabled(bool enabled);

  // Enabled, on an active node, and created.
  bool Live() const { return _live; }

  // Lists the fields and actions that templates set, under the same names as in the code. It must make the
  // same calls each time, and call the base's Describe first.
  virtual void Describe(Fields& fields) {}

  // Once, when the node is active for the first time; everything that the template says is set.
  virtual void OnCreated() {}
  // Once, before the first OnFrame: at the beginning of the frame after the creation.
  virtual void OnStart() {}
  // Each frame while live, in the order of creation.
  virtual void OnFrame() {}
  // Each frame while live, after routines and tweens.
  virtual void OnLateFrame() {}
  // Each time the component becomes live or stops being so.
  virtual void OnEnabled() {}
  virtual void OnDisabled() {}
  // Once, when the node is removed; only for components that were created.
  virtual void OnDestroyed() {}
  // The player put the game away (true) or came back (false).
  virtual void OnPause(bool paused) {}
  // The program ends.
  virtual void OnQuit() {}
  // While live, for each camera that sees the node's layer: adds what is to be seen.
  virtual void OnDraw(Painter& painter) {}
  // While live, before the node and all below it are drawn: cuts them off, or keeps them together.
  virtual void OnDrawTree(Painter& painter) {}

  // Starts a routine that ends with this component; its first step runs inside this call. Routines also end
  // when the node is switched off. On a component that isn't on an active node nothing starts, and that is
  // reported.
  RoutineHandle StartRoutine(Routine routine);
  // Ends all routines of this component, without another step.
  void StopRoutines();

 private:
  friend class Node;
  friend class Loop;
  friend class Painter;
  friend class Routines;

  void Refresh();

  Node* _host = nullptr;
  uint8_t _hooks = 0;
  bool _enabled = true;
  bool _created = false;
  bool _started = false;
  bool _live = false;
  bool _startDue = false;
  bool _removed = false;
  int _routines = 0;
};

// Which of the per-frame hooks a class overrides.
enum Hooks : uint8_t {
  FrameHook = 1,
  LateFrameHook = 2,
  StartHook = 4,
  PauseHook = 8,
  QuitHook = 16,
  DrawHook = 32,
  DrawTreeHook = 64
};

template <class T>
constexpr uint8_t HooksOf() {
  uint8_t hooks = 0;
  if (!std::is_same_v<decltype(&T::OnFrame), void (Component::*)()>) hooks |= FrameHook;
  if (!std::is_same_v<decltype(&T::OnLateFrame), void (Component::*)()>) hooks |= LateFrameHook;
  if (!std::is_same_v<decltype(&T::OnStart), void (Component::*)()>) hooks |= StartHook;
  if (!std::is_same_v<decltype(&T::OnPause), void (Component::*)(bool)>) hooks |= PauseHook;
  if (!std::is_same_v<decltype(&T::OnDraw), void (Component::*)(Painter&)>) hooks |= DrawHook;
  if (!std::is_same_v<decltype(&T::OnDrawTree), void (Component::*)(Painter&)>) hooks |= DrawTreeHook;
  if (!std::is_same_v<decltype(&T::OnQuit), void (Component::*)()>) hooks |= QuitHook;
  return hooks;
}

// How a class of components is made by its name in templates. One line in the component's own source file:
//   static const engine::Register<QuitDialog> registered{"QuitDialog"};
// Names that begin with a small letter (sprite, label, box) stand directly in a node instead of under
// "components".
class ComponentClass {
 public:
  using Make = Component* (*)();
  ComponentClass(std::string_view name, const std::type_info& type, Make make, uint8_t hooks);
  // The class of that name, or none.
  static const ComponentClass* Find(std::string_view name);
  // The class of a component, or none for one that is not registered.
  static const ComponentClass* Of(const Component& component);

  std::string_view Name;
  Make New;
  uint8_t HookMask;
};

template <class T>
class Register : public ComponentClass {
 public:
  explicit Register(std::string_view name)
      : ComponentClass(name, typeid(T), +[]() -> Component* { return new T; }, HooksOf<T>()) {}
};

}  // namespace engine
