// Flights along a curve.
#pragma once

#include "engine/ease.h"
#include "engine/math.h"
#include "engine/node.h"
#include "engine/routine.h"

namespace game {

struct Auto {
  // Flies the node through the world, bending towards the control point. The first step already moves, the
  // last one sets exactly the target; it ends quietly when its node is gone.
  static engine::Routine CurveToGlobal(engine::Ref<engine::Node> node, engine::Vec3 control, engine::Vec3 to,
                                       float duration, engine::Ease ease);
};

}  // namespace game
