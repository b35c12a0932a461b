// A callback that has to be called, and only once.
#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "engine/guard.h"

namespace engine {

// Copies mean the same call: the first one that is called runs the action, all later calls do nothing. When
// the last copy goes and nobody has called, `dropped` runs.
template <class... Args>
class OneShot {
 public:
  explicit OneShot(std::function<void(Args...)> run, std::function<void()> dropped = {})
      : _call(std::make_shared<Call>(std::move(run), std::move(dropped))) {}

  void operator()(Args... args) const {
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
