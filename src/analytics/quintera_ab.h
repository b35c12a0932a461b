// A/B tests: some players get other values or levels, so that the makers see what serves better.
#pragma once

#include <string_view>

namespace game {

// The service lists the tests of this player. Each is applied once in an installation, by fetching the file
// of its variant (variant_processors.h): at once, or when the player has come to a certain level.
struct QuinteraAB {
  // Asks for the list. Called once the game server knows the player; without address and key nothing is
  // asked.
  static void FetchABTests();
  // Applies the tests that waited for the player to come this far.
  static void ProcessWaitingABList();

  // Applies, keeps for later or drops each test of an answer. What can't be read of it is left out.
  static void Consume(std::string_view answer);
};

}  // namespace game
