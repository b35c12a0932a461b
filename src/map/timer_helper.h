// A tick once a second, for what reads its numbers anew each time. (What counts down goes by the clock:
// ui/countdown.h.)
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/per_run.h"
#include "engine/routine.h"

namespace game {

// Implemented by components whose text changes with the time.
class ITimer {
 public:
  virtual ~ITimer() = default;
  // Another second has passed.
  virtual void DecreaseTimeLeft() = 0;
};

// Ticks once a second of game time for all of them; belongs to the scene. Timers may come and go during a
// tick, and end with their component.
class TimerHelper : public engine::Component, public engine::SingleInstance<TimerHelper> {
 public:
  // A timer that is registered already stays as it is.
  template <class T>
  static void RegisterTimer(T& timer) {
    Add(timer, timer);
  }
  static void DeregisterTimer(ITimer& timer);

 private:
  struct Entry {
    ITimer* Timer;
    engine::Ref<engine::Component> Owner;
  };

  static void Add(ITimer& timer, engine::Component& owner);
  engine::Routine Tick();
  bool Registered(const ITimer* timer) const;

  std::vector<Entry> _timers, _ticking;
  engine::RoutineHandle _ticker;
};

}  // namespace game
