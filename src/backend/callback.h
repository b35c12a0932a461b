// What a caller wants to hear of, once.
#pragma once

#include <concepts>
#include <functional>
#include <utility>

namespace game {

// Calls the function the first time and never again; nothing happens when there is none. So a command can
// call it wherever it ends, and nobody hears of two endings.
//   Callback<bool> _onComplete;   // from a lambda, or {} for none
//   _onComplete(true);
template <class... Args>
class Callback {
 public:
  Callback() = default;
  template <std::convertible_to<std::function<void(Args...)>> F>
  Callback(F call) : _call(std::move(call)) {}

  void operator()(Args... args) {
    if (const auto call = std::exchange(_call, nullptr)) call(std::forward<Args>(args)...);
  }

 private:
  std::function<void(Args...)> _call;
};

}  // namespace game
