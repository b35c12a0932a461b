// Limits per-frame checks to 19 of 20 frames.
#pragma once

#include "engine/loop.h"

namespace game {

struct SlowCheckTime {
  // Returns whether the caller should skip its check in this frame. True in one of 20 frames, so the check
  // runs in the other 19. The reverse would delay ducks and ufos by up to 19 frames.
  static bool ShouldPass() {
    const engine::Loop* loop = engine::Loop::Instance();
    return loop && loop->FrameNumber() % 20 == 0;
  }
};

}  // namespace game
