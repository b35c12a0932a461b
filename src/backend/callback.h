// Type of the callbacks that commands receive.
#pragma once

#include "engine/one_shot.h"

namespace game {

// Callback that runs only once, even if a command calls it in several places. Constructed from a lambda, or
// from {} if there is nothing to call.
template <class... Args>
using Callback = engine::OneShot<Args...>;

}  // namespace game
