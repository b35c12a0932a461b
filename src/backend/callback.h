// Callbacks of commands.
#pragma once

#include "engine/one_shot.h"

namespace game {

// Constructed from a lambda, or from {} if there is nothing to call. A command can call it in several places;
// only the first call has an effect.
template <class... Args>
using Callback = engine::OneShot<Args...>;

}  // namespace game
