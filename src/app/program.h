// The program, from its options to its end.
#pragma once

#include <functional>
#include <memory>

namespace game {

// Makes what stands around the game in place of the real world, once the loop is there and before the
// player's data are open. It lives until they are closed.
using Surroundings = std::function<std::shared_ptr<void>()>;

// Reads the options and plays. Returns what main returns.
int RunProgram(int count, char** arguments, const Surroundings& surroundings = {});

}  // namespace game
