// Animations of one node, written as routines for the component that runs them.
#pragma once

#include <functional>

#include "engine/math.h"
#include "engine/node.h"
#include "engine/routine.h"
#include "shell/auto_ease.h"

namespace game {

// The start value is read at the first step, which already moves; the last step sets exactly the target. A
// routine ends quietly when its node is gone. The From forms set the given value at once and lead back to the
// present one. Angles are degrees and turn the short way.
struct Auto {
  using Vec3 = engine::Vec3;
  using Target = engine::Ref<engine::Node>;

  static engine::Routine MoveTo(Target node, Vec3 to, float duration, Easer ease = AutoEase::Linear);
  static engine::Routine MoveFrom(Target node, Vec3 from, float duration, Easer ease = AutoEase::Linear);
  static engine::Routine MoveToGlobal(Target node, Vec3 to, float duration, Easer ease);
  static engine::Routine ScaleTo(Target node, Vec3 to, float duration, Easer ease = AutoEase::Linear);
  static engine::Routine ScaleFrom(Target node, Vec3 from, float duration, Easer ease = AutoEase::Linear);
  static engine::Routine RotateTo(Target node, Vec3 to, float duration, Easer ease = AutoEase::Linear);
  static engine::Routine RotateFrom(Target node, Vec3 from, float duration, Easer ease = AutoEase::Linear);
  // Along a curve that bends towards the control point.
  static engine::Routine CurveTo(Target node, Vec3 control, Vec3 to, float duration,
                                 Easer ease = AutoEase::Linear);
  static engine::Routine CurveFrom(Target node, Vec3 control, Vec3 from, float duration,
                                   Easer ease = AutoEase::Linear);
  static engine::Routine CurveToGlobal(Target node, Vec3 control, Vec3 to, float duration, Easer ease);
  // Trembles around the start place, up to the amount on each axis.
  static engine::Routine Shake(Target node, Vec3 amount, float duration);
  static engine::Routine Shake(Target node, float amount, float duration);

  static engine::Routine Wait(float duration);
  static engine::Routine WaitUntil(std::function<bool()> predicate);

  // Swings between both values by game time, once in that many seconds; begins in the middle, upwards.
  static float Wave(float duration, float from, float to, float offsetPercent = 0);
  static Vec3 Wave(float duration, Vec3 from, Vec3 to, float offsetPercent = 0);
  // Runs from one value to the other by game time and begins anew, once in that many seconds.
  static float Loop(float duration, float from, float to, float offsetPercent = 0);
  static Vec3 Loop(float duration, Vec3 from, Vec3 to, float offsetPercent = 0);
};

}  // namespace game
