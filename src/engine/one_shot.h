// A callback that has to be called, and only once.
#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <utility>

#include "engine/guard.h"

namespace engine {

// Copies mean the same call: the first one that is called runs the action, all later calls do nothing, and so
// does one without an action. When the last copy goes and nobody has called, `dropped` runs.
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
