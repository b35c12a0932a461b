#include "map/timer_helper.h"

#include <algorithm>
#include <ranges>

#include "engine/guard.h"
#include "engine/node.h"
#include "shell/constants.h"

namespace game {

void TimerHelper::Add(ITimer& timer, engine::Component& owner) {
  TimerHelper& helper = Instance() ? *Instance() : engine::Node::Make("TimerHelper").Add<TimerHelper>();
  if (helper.IsRegistered(&timer)) return;
  helper._timers.push_back({&timer, owner});
  if (!helper._ticker.Running()) helper._ticker = helper.StartRoutine(helper.Tick());
}

void TimerHelper::DeregisterTimer(ITimer& timer) {
  if (Instance())
    std::erase_if(Instance()->_timers, [&](const Entry& entry) { return entry.Timer == &timer; });
}

bool TimerHelper::IsRegistered(const ITimer* timer) const {
  return std::any_of(_timers.begin(), _timers.end(),
                     [&](const Entry& entry) { return entry.Timer == timer && entry.Owner; });
}

engine::Routine TimerHelper::Tick() {
  while (!_timers.empty()) {
    co_await engine::Seconds(Constants::OneSecond);
    std::erase_if(_timers, [](const Entry& entry) { return !entry.Owner; });
    UpdateTimers();
  }
}

// Calls the timers, the newest one first. Each of them may deregister itself and others.
void TimerHelper::UpdateTimers() {
  _timersInTick = _timers;
  for (const Entry& entry : _timersInTick | std::views::reverse)
    if (IsRegistered(entry.Timer))
      engine::RunGuarded("TimerHelper", [&] { entry.Timer->DecreaseTimeLeft(); });
}

}  // namespace game
