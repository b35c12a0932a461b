// Entry point of the program: reads the command-line options, runs the game and returns the exit code.
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "app/platform.h"

namespace game {

// Simulated servers and players, such as those in town/town.h. The released game has none.
struct SimulatedEnvironment {
  const char* Usage = "";  // help text for the simulation's own command-line options
  // Reads a command-line option that belongs to the simulation. Returns false if the option is unknown or its
  // value is invalid.
  std::function<bool(std::string_view option, std::string_view value)> ReadOption;
  // Called after the loop was created and before the player's data is opened. The returned object lives until
  // the data is closed.
  std::function<std::shared_ptr<void>()> StartSimulation;
};

// Reads the options and runs the game. Returns the exit code for main.
int RunProgram(int count, char** arguments, const Platform& platform = {},
               const SimulatedEnvironment& environment = {});

}  // namespace game
