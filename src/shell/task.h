// Routines that belong to no component in particular.
#pragma once

#include <functional>
#include <utility>

#include "engine/loop.h"
#include "engine/routine.h"

namespace game {

// What a task ends with.
enum class LifeTime { Scene, App };

// Starts the routine at once. The handle tells whether it still runs, and stops or pauses it.
inline engine::RoutineHandle StartTask(engine::Routine routine, LifeTime lifeTime = LifeTime::Scene) {
  engine::Loop& loop = *engine::Loop::Instance();
  return (lifeTime == LifeTime::App ? loop.ApplicationHost() : loop.SceneHost())
      .StartRoutine(std::move(routine));
}

namespace detail {
inline engine::Routine RunLater(float seconds, std::function<void()> action) {
  co_await engine::Seconds(seconds);
  action();
}
}  // namespace detail

// Runs the action once after that many seconds of game time, whatever the scene is then. Stop the handle to
// call it off.
inline engine::RoutineHandle LateExec(float seconds, std::function<void()> action) {
  return StartTask(detail::RunLater(seconds, std::move(action)), LifeTime::App);
}

}  // namespace game
