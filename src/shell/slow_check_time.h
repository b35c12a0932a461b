// Skips frequent checks in every 20th frame.
#pragma once

#include "engine/loop.h"

namespace game {

struct SlowCheckTime {
  // Returns true in every 20th frame. Callers then skip their checks.
  static bool ShouldPass() {
    const engine::Loop* loop = engine::Loop::Instance();
    return loop && loop->FrameNumber() % 20 == 0;
  }
};

}  // namespace game
