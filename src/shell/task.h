// Starts routines that don't belong to a component.
#pragma once

#include <utility>

#include "engine/loop.h"
#include "engine/routine.h"

namespace game {

// Whether a task ends with the scene or with the game.
enum class LifeTime { Scene, App };

// Starts the routine at once. The returned handle can stop it, and shows whether it is still running.
inline engine::RoutineHandle StartTask(engine::Routine routine, LifeTime lifeTime = LifeTime::Scene) {
  engine::Loop& loop = *engine::Loop::Instance();
  return (lifeTime == LifeTime::App ? loop.ApplicationHost() : loop.SceneHost())
      .StartRoutine(std::move(routine));
}

}  // namespace game
