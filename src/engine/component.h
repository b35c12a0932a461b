// Behaviour attached to a node.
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

// Base class of everything that can be attached to a node. Hooks that run in each frame, such as OnFrame and
// OnDraw, are only called if the class overrides them.
class Component : public Object {
 public:
  // The node to which this component is attached. Valid in all hooks, including OnCreated and OnDestroyed.
  Node& Host() const { return *_host; }

  // Whether the component itself is enabled, regardless of its node.
  bool Enabled() const { return _enabled; }
  void SetEnabled(bool enabled);

  // Whether the component is enabled, created and on an active node.
  bool IsLive() const { return _live; }

  // Declares the fields and actions that templates can use, usually under the same names as in the code.
  // Overrides must call Describe of the base class first.
  virtual void Describe(Fields& fields) {}

  // Called once, when the node is active for the first time. All fields from the template are set by then.
  virtual void OnCreated() {}
  // Called once, before the first OnFrame, and before the first drawing unless another OnStart creates it.
  virtual void OnStart() {}
  // Called in each frame while the component is live, in order of creation.
  virtual void OnFrame() {}
  // Called in each frame while the component is live, after routines and tweens.
  virtual void OnLateFrame() {}
  // Called each time IsLive becomes true (OnEnabled) or false (OnDisabled).
  virtual void OnEnabled() {}
  virtual void OnDisabled() {}
  // Called once, when the component is removed, as its last hook. Not called if OnCreated was never called.
  virtual void OnDestroyed() {}
  // Called when the game goes to the background (true) or returns to the foreground (false).
  virtual void OnPause(bool paused) {}
  // Called when the program ends, after its final frame. Preferences that are changed here are still saved.
  virtual void OnQuit() {}
  // Draws the component. While the component is live, this is called for each camera that draws the node's
  // layer.
  virtual void OnDraw(Painter& painter) {}
  // Called before the node and its descendants are drawn, if the component is live. Can change how they are
  // drawn, for example with Painter::Clip or Painter::Group.
  virtual void OnDrawTree(Painter& painter) {}

  // Starts a routine; its first step runs inside this call. The routine is stopped when the component is
  // removed or its node is deactivated. If the node isn't active, logs an error and doesn't start the
  // routine.
  RoutineHandle StartRoutine(Routine routine);
  // Stops all routines of this component where they are waiting. If one of them calls this itself, it
  // continues until its next wait.
  void StopRoutines();

 private:
  friend class Node;
  friend class Loop;
  friend class Painter;
  friend class Routines;

  void RunPendingHooks();

  Node* _host = nullptr;
  uint8_t _hooks = 0;
  bool _enabled = true;
  bool _created = false;
  bool _started = false;
  bool _live = false;
  bool _isStartScheduled = false;
  bool _removed = false;
  int _routineCount = 0;
};

// Bits for the hooks that a class overrides.
enum Hooks : uint8_t {
  FrameHook = 1,
  LateFrameHook = 2,
  StartHook = 4,
  PauseHook = 8,
  QuitHook = 16,
  DrawHook = 32,
  DrawTreeHook = 64
};

// Returns the hooks that T overrides. If T doesn't override OnFrame, for example, &T::OnFrame points to the
// member of Component, and has its type.
template <class T>
constexpr uint8_t HooksOf() {
  using C = Component;
  uint8_t hooks = 0;
  if (!std::is_same_v<decltype(&T::OnFrame), decltype(&C::OnFrame)>) hooks |= FrameHook;
  if (!std::is_same_v<decltype(&T::OnLateFrame), decltype(&C::OnLateFrame)>) hooks |= LateFrameHook;
  if (!std::is_same_v<decltype(&T::OnStart), decltype(&C::OnStart)>) hooks |= StartHook;
  if (!std::is_same_v<decltype(&T::OnPause), decltype(&C::OnPause)>) hooks |= PauseHook;
  if (!std::is_same_v<decltype(&T::OnDraw), decltype(&C::OnDraw)>) hooks |= DrawHook;
  if (!std::is_same_v<decltype(&T::OnDrawTree), decltype(&C::OnDrawTree)>) hooks |= DrawTreeHook;
  if (!std::is_same_v<decltype(&T::OnQuit), decltype(&C::OnQuit)>) hooks |= QuitHook;
  return hooks;
}

// A component class that templates can use by its name. To register a class, add one line to its source file:
//   static const engine::Register<QuitDialog> registered{"QuitDialog"};
// In a template, components whose names begin with a lower-case letter (sprite, label, box) are members of
// the node itself. All others are listed in its "components".
class ComponentClass {
 public:
  using Factory = Component* (*)();
  ComponentClass(std::string_view name, const std::type_info& type, Factory create, uint8_t hooks);
  // Returns the class with this name, or null.
  static const ComponentClass* Find(std::string_view name);
  // Returns the class of a component, or null if it isn't registered.
  static const ComponentClass* Of(const Component& component);

  std::string_view Name;
  Factory Create;
  uint8_t HookMask;
};

template <class T>
class Register : public ComponentClass {
 public:
  explicit Register(std::string_view name)
      : ComponentClass(name, typeid(T), +[]() -> Component* { return new T; }, HooksOf<T>()) {}
};

}  // namespace engine
