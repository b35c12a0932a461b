// Logging in with the player's friends.
#pragma once

#include "engine/per_run.h"

namespace game {

struct LoginUtils {
  static inline engine::PerRun<bool> LoginInprogress{false};
};

}  // namespace game
