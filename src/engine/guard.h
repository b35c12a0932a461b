// Catches exceptions from hooks and callbacks: they are reported, and the frame continues.
#pragma once

#include <exception>
#include <functional>
#include <initializer_list>
#include <string_view>
#include <utility>

#include "engine/object.h"

namespace engine {

// Reports a failure. `context`: name of the hook or part of the game that has failed ("Draw", "Pictures");
// `owner`: the object that it belongs to. The report then includes the object's class and path: "OnFrame of
// Level at Game/Board".
void ReportFailure(std::string_view context, std::string_view message);
void ReportFailure(std::string_view context, Ref<const Object> owner, std::string_view message);

// Returns the number of failures reported since the program started. A test fails if this number grows.
int ReportedFailureCount();

// Runs the action. If it throws an exception, logs an error and returns false.
template <class F>
bool RunGuarded(std::string_view context, Ref<const Object> owner, F&& action) {
  try {
    action();
    return true;
  } catch (const std::exception& error) {
    ReportFailure(context, owner, error.what());
  } catch (...) {
    ReportFailure(context, owner, "unknown failure");
  }
  return false;
}
template <class F>
bool RunGuarded(std::string_view context, F&& action) {
  return RunGuarded(context, nullptr, std::forward<F>(action));
}

// Runs the actions in order. If one of them fails, the others still run.
inline void RunAllGuarded(std::string_view context, std::initializer_list<std::function<void()>> actions) {
  for (const auto& action : actions) RunGuarded(context, action);
}

}  // namespace engine
