// A callback that runs at most once and can detect that it was never called.
#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <utility>

#include "engine/guard.h"

namespace engine {

// Callback whose copies share a single call: the first call runs the action, and later ones do nothing. If
// the last copy is destroyed without a call, `onDropped` runs. Calling an empty OneShot does nothing.
template <class... Args>
class OneShot {
 public:
  OneShot() = default;
  template <class F>
    requires(!std::same_as<F, OneShot>) && std::convertible_to<F, std::function<void(Args...)>>
  OneShot(F run, std::function<void()> onDropped = {})
      : _call(std::make_shared<Call>(std::move(run), std::move(onDropped))) {}

  void operator()(Args... args) const {
    if (!_call) return;
    if (const auto run = std::exchange(_call->Run, nullptr)) run(args...);
  }

 private:
  struct Call {
    Call(std::function<void(Args...)> run, std::function<void()> onDropped)
        : Run(std::move(run)), OnDropped(std::move(onDropped)) {}
    Call(const Call&) = delete;
    ~Call() {
      if (Run && OnDropped) RunGuarded("OneShot", OnDropped);
    }
    std::function<void(Args...)> Run;
    std::function<void()> OnDropped;
  };
  std::shared_ptr<Call> _call;
};

}  // namespace engine
