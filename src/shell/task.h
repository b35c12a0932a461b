// Routines that belong to no component in particular.
#pragma once

#include <utility>

#include "engine/loop.h"
#include "engine/routine.h"

namespace game {

// What a task ends with.
enum class LifeTime { Scene, App };

// Starts the routine at once. The handle tells whether it still runs, and stops it.
inline engine::RoutineHandle StartTask(engine::Routine routine, LifeTime lifeTime = LifeTime::Scene) {
  engine::Loop& loop = *engine::Loop::Instance();
  return (lifeTime == LifeTime::App ? loop.ApplicationHost() : loop.SceneHost())
      .StartRoutine(std::move(routine));
}

}  // namespace game
