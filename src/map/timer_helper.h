// Lets components update themselves once a second. (For countdowns, see ui/countdown.h.)
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/per_run.h"
#include "engine/routine.h"

namespace game {

// Implemented by components whose text changes over time.
class ITimer {
 public:
  virtual ~ITimer() = default;
  // Called once a second.
  virtual void DecreaseTimeLeft() = 0;
};

// Calls all timers of the scene once per second of game time. Timers may be added and removed during a tick,
// and are removed together with their component.
class TimerHelper : public engine::Component, public engine::SingleInstance<TimerHelper> {
 public:
  // Calls the timer's DecreaseTimeLeft once a second from now on. Does nothing if the timer is already
  // registered.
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
  void UpdateTimers();
  bool IsRegistered(const ITimer* timer) const;

  std::vector<Entry> _timers;
  std::vector<Entry> _timersInTick;  // copy of _timers; a member, so that ticks needn't allocate it again
  engine::RoutineHandle _ticker;
};

}  // namespace game
