// What a caller wants to hear of a command.
#pragma once

#include "engine/one_shot.h"

namespace game {

// Made from a lambda, or {} for none. A command calls it wherever it ends; the caller hears of the first
// call.
template <class... Args>
using Callback = engine::OneShot<Args...>;

}  // namespace game
