#include "engine/routine.h"

#include <cmath>

#include "engine/guard.h"
#include "engine/loop.h"
#include "engine/node.h"
#include "engine/tween.h"

namespace engine {

struct Routines::Slot {
  uint32_t Generation = 1;
  Component* Host = nullptr;       // null once the routine has ended
  std::vector<Routine> CallStack;  // the routine and the inner ones that it awaits, the innermost last
  Wait CurrentWait;
  uint64_t WaitStartFrame = 0;
  bool IsRunning = false;  // also while its condition is tested
  bool Stopped = false;

  bool IsDue(uint64_t frame) const {
    if (CurrentWait.Type == Wait::Kind::Step) return frame >= CurrentWait.ResumeFrame;
    return !CurrentWait.Condition || CurrentWait.Condition();
  }

  // Whether `Step` may continue the routine in this frame: not if the routine has only begun to wait in this
  // frame, or if ResumeWaiting continues it.
  bool IsForStep(uint64_t frame) const {
    return !IsRunning && WaitStartFrame != frame && CurrentWait.Type != Wait::Kind::EndOfFrame &&
           CurrentWait.Type != Wait::Kind::SceneLoaded;
  }

  // Removes the innermost routine, which has ended. If it has failed, its exception is rethrown in the
  // routine that awaits it, or logged if there is none.
  void RemoveInnermost() {
    const std::exception_ptr failure = CallStack.back()._frame.promise().Failure;
    CallStack.pop_back();
    if (!failure) return;
    if (CallStack.empty())
      RunGuarded("Routine", Host, [&] { std::rethrow_exception(failure); });
    else
      CallStack.back()._frame.promise().InnerFailure = failure;
  }
};

Wait Seconds(float seconds) {
  const double steps = std::ceil(double(seconds) * StepsPerSecond - 1e-3);
  return {Wait::Kind::Step, Loop::Instance()->FrameNumber() + uint64_t(std::max(1.0, steps)), {}};
}

Routine::promise_type::WaitAwaiter Routine::promise_type::await_transform(Tween tween) {
  return {Until([tween] { return !tween.IsAlive(); })};
}

Routines::Routines() = default;
Routines::~Routines() = default;

RoutineHandle Routines::Start(Component& host, Routine routine) {
  if (!host._host || !host._host->Active()) {
    ReportFailure("StartRoutine", "the host of a routine must be active");
    return {};
  }
  if (_free.empty()) {
    _free.push_back(uint32_t(_slots.size()));
    _slots.push_back(std::make_unique<Slot>());
  }
  const uint32_t index = _free.back();
  _free.pop_back();
  Slot& slot = *_slots[index];
  slot.Host = &host;
  slot.Stopped = false;
  slot.CallStack.push_back(std::move(routine));
  ++host._routineCount;
  RoutineHandle handle;
  handle._slot = index + 1;
  handle._generation = slot.Generation;
  _order.push_back(handle);
  Resume(index);
  return handle;
}

// Runs the routine, or the innermost routine that it awaits, until it has to wait for something.
void Routines::Resume(uint32_t index) {
  Slot& slot = *_slots[index];
  slot.IsRunning = true;
  while (!slot.Stopped && !slot.CallStack.empty()) {
    const Routine::Frame frame = slot.CallStack.back()._frame;
    Routine::promise_type& promise = frame.promise();
    promise.PendingWait = {};
    frame.resume();
    if (frame.done()) {
      slot.RemoveInnermost();
    } else if (promise.Inner) {
      slot.CallStack.push_back(std::move(*std::exchange(promise.Inner, nullptr)));
    } else {
      slot.CurrentWait = std::move(promise.PendingWait);
      slot.WaitStartFrame = Loop::Instance()->FrameNumber();
      break;
    }
  }
  slot.IsRunning = false;
  if (slot.Stopped || slot.CallStack.empty()) End(index);
}

// Ends a routine that has finished or is stopped. If the routine is running, because it stops itself, its
// slot is only freed when Resume calls this function again.
void Routines::End(uint32_t index) {
  Slot& slot = *_slots[index];
  if (slot.Host) {
    --slot.Host->_routineCount;
    slot.Host = nullptr;
    ++slot.Generation;
  }
  if (slot.IsRunning) {
    slot.Stopped = true;
    return;
  }
  slot.CurrentWait = {};
  // Destroys the innermost routine first. Destructors of its variables may call code that uses this slot, so
  // the slot must already be empty.
  std::vector<Routine> frames = std::move(slot.CallStack);
  slot.CallStack.clear();
  while (!frames.empty()) frames.pop_back();
  _free.push_back(index);
}

void Routines::StopAll(Component& host) {
  for (uint32_t i = 0; i < _slots.size() && host._routineCount; ++i)
    if (_slots[i]->Host == &host) End(i);
}

void Routines::Step() {
  const uint64_t frame = Loop::Instance()->FrameNumber();
  const size_t count = _order.size();
  for (size_t i = 0; i < count; ++i) {
    if (!_order[i].Running()) continue;
    const uint32_t index = _order[i]._slot - 1;
    Slot& slot = *_slots[index];
    if (!slot.IsForStep(frame)) continue;
    bool isDue = false;
    slot.IsRunning = true;  // the condition may stop its own routine
    const bool succeeded = RunGuarded("Routine", slot.Host, [&] { isDue = slot.IsDue(frame); });
    slot.IsRunning = false;
    if (!succeeded || slot.Stopped)
      End(index);
    else if (isDue)
      Resume(index);
  }
  std::erase_if(_order, [](const RoutineHandle& handle) { return !handle.Running(); });
}

void Routines::ResumeWaiting(Wait::Kind kind) {
  const uint64_t frame = Loop::Instance()->FrameNumber();
  const size_t count = _order.size();  // without the routines that start meanwhile
  for (size_t i = 0; i < count; ++i) {
    if (!_order[i].Running()) continue;
    const uint32_t index = _order[i]._slot - 1;
    const Slot& slot = *_slots[index];
    if (!slot.IsRunning && slot.CurrentWait.Type == kind && slot.IsDue(frame)) Resume(index);
  }
}

int Routines::Count() const { return int(_slots.size() - _free.size()); }

bool RoutineHandle::Running() const {
  Loop* loop = Loop::Instance();
  if (!_slot || !loop) return false;
  const Routines::Slot& slot = *loop->Routines()._slots[_slot - 1];
  return slot.Generation == _generation && !slot.Stopped;
}

void RoutineHandle::Stop() {
  if (Running()) Loop::Instance()->Routines().End(_slot - 1);
}

}  // namespace engine
