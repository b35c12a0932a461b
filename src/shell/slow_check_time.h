// Skips frequent checks in every 20th frame. In the other 19 frames, the checks run.
#pragma once

#include "engine/loop.h"

namespace game {

struct SlowCheckTime {
  // Returns whether the caller should skip its check in this frame. This is true in one of 20 frames; in the
  // other 19, the check runs.
  static bool ShouldPass() {
    const engine::Loop* loop = engine::Loop::Instance();
    return loop && loop->FrameNumber() % 20 == 0;
  }
};

}  // namespace game
