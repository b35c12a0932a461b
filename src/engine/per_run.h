// Global values that are reset at the end of each run of the game, and singletons that last as long as their
// owner.
#pragma once

#include <functional>
#include <typeinfo>
#include <utility>
#include <vector>

namespace engine {

namespace detail {
// Adds a function that ResetPerRun calls.
void RegisterReset(std::function<void()> reset);
[[noreturn]] void ThrowNoService(const std::type_info& service);
}  // namespace detail

// Resets every PerRun value at the end of a run, so that a second run in the same process starts with the
// initial values.
void ResetPerRun();

// A global or static value that survives scene changes, but is reset at the end of a run:
//   inline engine::PerRun<int> CurrentLevelNo{1};   CurrentLevelNo = 3;   if (*CurrentLevelNo == 3) …
template <class T>
class PerRun {
 public:
  PerRun() : PerRun(T{}) {}
  explicit PerRun(T initial) : _initial(initial), _value(std::move(initial)) {
    detail::RegisterReset([this] { _value = _initial; });
  }
  PerRun(const PerRun&) = delete;
  PerRun& operator=(const PerRun&) = delete;
  PerRun& operator=(T value) {
    _value = std::move(value);
    return *this;
  }
  T& operator*() { return _value; }
  T* operator->() { return &_value; }
  operator const T&() const { return _value; }

 private:
  const T _initial;
  T _value;
};

// Base class that makes the newest object of a class available as X::Instance(). The object lives only as
// long as its owner, such as a scene or an attempt. So X::Instance() may be null; for example, a board can be
// played without dialogs or events.
//   class FallManager : public engine::Component, public engine::SingleInstance<FallManager> { … };
template <class T>
class SingleInstance {
 public:
  static T* Instance() { return static_cast<T*>(_instance); }

 protected:
  SingleInstance() { _instance = this; }
  ~SingleInstance() {
    if (_instance == this) _instance = nullptr;
  }
  SingleInstance(const SingleInstance&) = delete;
  SingleInstance& operator=(const SingleInstance&) = delete;

 private:
  static inline SingleInstance* _instance = nullptr;
};

// Base class of services that exist during the whole run, such as the player's data. X::Instance() is never
// null, so callers needn't check it. Outside a run, Instance() throws.
//   class InventoryHelper : public engine::RunService<InventoryHelper> { … };
template <class T>
class RunService : public SingleInstance<T> {
 public:
  static T* Instance() {
    T* service = SingleInstance<T>::Instance();
    if (!service) detail::ThrowNoService(typeid(T));
    return service;
  }
};

}  // namespace engine
