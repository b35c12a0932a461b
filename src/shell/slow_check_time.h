// Work that is checked for in most frames only.
#pragma once

#include "engine/loop.h"

namespace game {

struct SlowCheckTime {
  // True in one frame of 20. Checks that run all the time skip their work then.
  static bool ShouldPass() {
    const engine::Loop* loop = engine::Loop::Instance();
    return loop && loop->FrameNumber() % 20 == 0;
  }
};

}  // namespace game
