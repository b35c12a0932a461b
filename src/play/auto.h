// Moves nodes along curves.
#pragma once

#include "engine/ease.h"
#include "engine/math.h"
#include "engine/node.h"
#include "engine/routine.h"

namespace game {

struct Auto {
  // Moves the node in world space, on a curve that bends towards the control point and ends at `to`. If the
  // node is destroyed, the routine ends without an error.
  static engine::Routine CurveToGlobal(engine::Ref<engine::Node> node, engine::Vec3 control, engine::Vec3 to,
                                       float duration, engine::Ease ease);
};

}  // namespace game
