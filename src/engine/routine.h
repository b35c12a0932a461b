// Work that spans frames, written as coroutines.
//
//   engine::Routine Level::EndLevel(int moves) {
//     co_await engine::Seconds(0.5f);
//     co_await ShowBanner(moves);                 // another routine, on the same host
//     co_await engine::MoveTo(...);               // a tween, until it is complete or killed
//   }
//   StartRoutine(EndLevel(3));                    // first step runs inside this call
//
// A routine is a member function of a component, or a function with parameters by value; lambdas, references
// and plain pointers to components don't compile, because they would dangle in a later frame (use Ref<T>).
#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/component.h"
#include "engine/object.h"

namespace engine {

class Tween;

// Work that runs only after it was passed to StartRoutine or awaited by another routine.
class [[nodiscard]] Routine {
 public:
  struct promise_type;
  using Frame = std::coroutine_handle<promise_type>;

  Routine(Routine&& other) noexcept : _frame(std::exchange(other._frame, nullptr)) {}
  Routine& operator=(Routine&&) = delete;
  ~Routine() {
    if (_frame) _frame.destroy();
  }

 private:
  friend class Routines;
  explicit Routine(Frame frame) : _frame(frame) {}
  Frame _frame;
};

// Handle of a started routine. It can still be used after the routine has ended.
class RoutineHandle {
 public:
  RoutineHandle() = default;
  bool Running() const;
  // Stops the routine where it is waiting. If the routine calls this itself, it continues until its next
  // wait.
  void Stop();
  bool operator==(const RoutineHandle&) const = default;

 private:
  friend class Routines;
  uint32_t _slot = 0;
  uint32_t _generation = 0;
};

// A condition or a moment that a routine waits for. If a condition is already met, the routine continues at
// once, otherwise in the next frame at the earliest.
struct [[nodiscard]] Wait {
  enum class Kind : uint8_t { Frame, Step, Until, EndOfFrame, SceneLoaded };
  Kind Type = Kind::Frame;
  uint64_t ResumeFrame = 0;         // for Kind::Step: frame in which the routine continues
  std::function<bool()> Condition;  // for Kind::Until and Kind::SceneLoaded
};

inline Wait NextFrame() { return {}; }
// Waits for a number of seconds of game time, rounded up to whole steps of 1/60 s. 0 waits for the next
// frame.
Wait Seconds(float seconds);
// Waits until the condition is met. It is tested at once, and then once per frame.
inline Wait Until(std::function<bool()> condition) { return {Wait::Kind::Until, 0, std::move(condition)}; }
// Waits until this frame has been drawn.
inline Wait EndOfFrame() { return {Wait::Kind::EndOfFrame, 0, {}}; }

struct Routine::promise_type {
  Routine get_return_object() { return Routine(Frame::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { Failure = std::current_exception(); }

  struct WaitAwaiter {
    Wait CurrentWait;
    bool await_ready() const { return CurrentWait.Condition && CurrentWait.Condition(); }
    void await_suspend(Frame frame) { frame.promise().PendingWait = std::move(CurrentWait); }
    void await_resume() const {}
  };
  struct RoutineAwaiter {
    Routine Inner;
    bool await_ready() const { return false; }
    Frame Outer;
    void await_suspend(Frame frame) {
      Outer = frame;
      frame.promise().Inner = std::make_unique<Routine>(std::move(Inner));
    }
    // Rethrows an exception from the inner routine in the one awaiting it.
    void await_resume() const {
      if (auto failure = std::exchange(Outer.promise().InnerFailure, nullptr))
        std::rethrow_exception(failure);
    }
  };
  WaitAwaiter await_transform(Wait wait) { return {std::move(wait)}; }
  RoutineAwaiter await_transform(Routine inner) { return {std::move(inner), nullptr}; }
  // Waits until another routine, which was started separately with StartRoutine, has ended or been stopped.
  WaitAwaiter await_transform(RoutineHandle other) {
    return {Until([other] { return !other.Running(); })};
  }
  // Waits until a tween is complete or killed.
  WaitAwaiter await_transform(Tween tween);

  Wait PendingWait;
  std::unique_ptr<Routine> Inner;
  std::exception_ptr Failure, InnerFailure;
};

// Runs all routines. The loop owns the only instance; components start their routines with StartRoutine.
class Routines {
 public:
  Routines();
  ~Routines();
  RoutineHandle Start(Component& host, Routine routine);
  void StopAll(Component& host);
  // Continues the routines whose wait is over, in the order in which they were started.
  void Step();
  // Continues the routines that wait for the end of the frame or for a scene to be loaded, depending on
  // `kind`.
  void ResumeWaiting(Wait::Kind kind);
  int Count() const;

 private:
  friend class RoutineHandle;
  struct Slot;
  void Resume(uint32_t slot);
  void End(uint32_t slot);
  std::vector<std::unique_ptr<Slot>> _slots;
  std::vector<RoutineHandle> _order;  // all routines, in the order in which they were started
  std::vector<uint32_t> _free;
};

namespace detail {

template <class T>
concept IsComponent = std::is_base_of_v<Component, std::remove_cvref_t<T>>;

template <class T>
struct IsSafeParameter
    : std::bool_constant<!std::is_reference_v<T> && !std::is_same_v<T, std::string_view> &&
                         !(std::is_pointer_v<T> && std::is_base_of_v<Object, std::remove_pointer_t<T>>)> {};

template <class F, class... A>
struct RoutineGuard {
  template <class T>
  static constexpr bool IsHost() {
    if constexpr (requires { sizeof(std::remove_cvref_t<T>); }) return IsComponent<T>;
    return false;  // for lambdas, whose type is still incomplete here
  }
  static_assert(
      IsSafeParameter<F>::value || IsHost<F>(),
      "A routine is a member function of a component, or takes its parameters by value. No lambdas.");
  static_assert((IsSafeParameter<A>::value && ...),
                "A routine takes its parameters by value: no references, views or plain pointers to objects "
                "(use Ref).");
  using promise_type = Routine::promise_type;
};

}  // namespace detail
}  // namespace engine

template <class... A>
struct std::coroutine_traits<engine::Routine, A...> {
  using promise_type = engine::Routine::promise_type;
};
template <class F, class... A>
struct std::coroutine_traits<engine::Routine, F, A...> : engine::detail::RoutineGuard<F, A...> {};
