// The program, from its options to its end.
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "app/platform.h"

namespace game {

// What stands around the game in place of the real world. The game that ships has none.
struct Surroundings {
  const char* Usage = "";  // of its own options
  // Tells whether it is one of them and its value fits.
  std::function<bool(std::string_view option, std::string_view value)> Read;
  // Called once the loop is there and before the player's data are open. What it makes lives until they are
  // closed.
  std::function<std::shared_ptr<void>()> Begin;
};

// Reads the options and plays. Returns what main returns.
int RunProgram(int count, char** arguments, const Platform& platform = {},
               const Surroundings& surroundings = {});

}  // namespace game
