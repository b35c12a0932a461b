// The edges of the game: wherever the engine calls into game code, a failure is reported and the frame goes
// on.
#pragma once

#include <exception>
#include <functional>
#include <initializer_list>
#include <string_view>

namespace engine {

// Reports a failure that was caught at an edge. `where` names the edge ("Routine", "OnFrame of Level").
void ReportFailure(std::string_view where, std::string_view what);

// How many failures were reported since the program started; tests fail when it grows.
int ReportedFailures();

// Runs the action; an exception is reported and swallowed. Tells whether it ran to its end.
template <class F>
bool Guarded(std::string_view where, F&& action) {
  try {
    action();
    return true;
  } catch (const std::exception& error) {
    ReportFailure(where, error.what());
  } catch (...) {
    ReportFailure(where, "unknown failure");
  }
  return false;
}

// Runs the actions in that order. One that fails doesn't keep the others from being done.
inline void InTurn(std::string_view where, std::initializer_list<std::function<void()>> actions) {
  for (const auto& action : actions) Guarded(where, action);
}

}  // namespace engine
