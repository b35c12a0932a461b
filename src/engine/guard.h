// The edges of the game: wherever the engine calls into game code, a failure is reported and the frame goes
// on.
#pragma once

#include <exception>
#include <functional>
#include <initializer_list>
#include <string_view>
#include <utility>

#include "engine/object.h"

namespace engine {

// Reports a failure that was caught at an edge. `where` names the edge ("Draw"). With the object whose hook
// or callback it was, the report tells its class and place, too: "OnFrame of Level at Game/Board".
void ReportFailure(std::string_view where, std::string_view what);
void ReportFailure(std::string_view where, Ref<const Object> whose, std::string_view what);

// How many failures were reported since the program started; tests fail when it grows.
int ReportedFailures();

// Runs the action; an exception is reported and swallowed. Tells whether it ran to its end.
template <class F>
bool Guarded(std::string_view where, Ref<const Object> whose, F&& action) {
  try {
    action();
    return true;
  } catch (const std::exception& error) {
    ReportFailure(where, whose, error.what());
  } catch (...) {
    ReportFailure(where, whose, "unknown failure");
  }
  return false;
}
template <class F>
bool Guarded(std::string_view where, F&& action) {
  return Guarded(where, nullptr, std::forward<F>(action));
}

// Runs the actions in that order. One that fails doesn't keep the others from being done.
inline void InTurn(std::string_view where, std::initializer_list<std::function<void()>> actions) {
  for (const auto& action : actions) Guarded(where, action);
}

}  // namespace engine
