// Values that last for one run of the program, and single instances with an owner.
#pragma once

#include <functional>
#include <typeinfo>
#include <utility>
#include <vector>

namespace engine {

namespace detail {
// Registers what sets a value back; called by ResetPerRun.
void AtRunEnd(std::function<void()> reset);
[[noreturn]] void NoService(const std::type_info& service);
}  // namespace detail

// Sets every PerRun value back to what it was at the start. The application calls it when a run ends,
// so that a second run in the same process remembers nothing of the first.
void ResetPerRun();

// A value that belongs to one run of the program. Used for what must outlast scenes but not the run:
//   inline engine::PerRun<int> CurrentLevelNo{1};   CurrentLevelNo = 3;   if (*CurrentLevelNo == 3) …
template <class T>
class PerRun {
 public:
  explicit PerRun(T initial = T{}) : _initial(initial), _value(std::move(initial)) {
    detail::AtRunEnd([this] { _value = _initial; });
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

// Base of what there is one of at a time, while its owner (a scene, an attempt …) keeps it: X::Instance() may
// be none, also for what a board is played without (dialogs, events). A newer object replaces an older one.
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

// Base of services that are there whenever the game runs, such as all of the player's data: X::Instance() is
// never none, and nobody checks it. Asking for one outside of a run is a mistake, which throws.
//   class InventoryHelper : public engine::RunService<InventoryHelper> { … };
template <class T>
class RunService : public SingleInstance<T> {
 public:
  static T* Instance() {
    T* service = SingleInstance<T>::Instance();
    if (!service) detail::NoService(typeid(T));
    return service;
  }
};

}  // namespace engine
