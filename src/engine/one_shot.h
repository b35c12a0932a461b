// A callback that runs at most once and can detect that it was never called.
#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <utility>

#include "engine/guard.h"

namespace engine {

// Callback whose copies share a single call: the first call runs the action, and later ones do nothing. If
// the last copy is destroyed without a call, `dropped` runs. Calling an empty OneShot does nothing.
template <class... Args>
class OneShot {
 public:
  OneShot() = default;
  template <class F>
    requires(!std::same_as<F, OneShot>) && std::convertible_to<F, std::function<void(Args...)>>
  OneShot(F run, std::function<void()> dropped = {})
      : _call(std::make_shared<Call>(std::move(run), std::move(dropped))) {}

  void operator()(Args... args) const {
    if (!_call) return;
    if (const auto run = std::exchange(_call->Run, nullptr)) run(args...);
  }

 private:
  struct Call {
    Call(std::function<void(Args...)> run, std::function<void()> dropped)
        : Run(std::move(run)), Dropped(std::move(dropped)) {}
    Call(const Call&) = delete;
    ~Call() {
      if (Run && Dropped) Guarded("OneShot", Dropped);
    }
    std::function<void(Args...)> Run;
    std::function<void()> Dropped;
  };
  std::shared_ptr<Call> _call;
};

}  // namespace engine
