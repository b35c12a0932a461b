// A/B tests, which give some players different values or levels to find out what works better.
#pragma once

#include <string_view>

namespace game {

// A service lists the tests for this player. Each test is applied once per installation, by downloading the
// file of its variant (variant_processors.h): immediately, or when the player has reached a certain level.
struct QuinteraAB {
  // Requests the list of A/B tests for this player. Called as soon as the game server knows the player. Does
  // nothing without an address and a key.
  static void FetchABTests();
  // Applies the tests that were waiting for the player to reach the current level.
  static void ProcessWaitingABList();

  // Applies, stores for later or drops each test in a response. Skips invalid tests.
  static void Consume(std::string_view response);
};

}  // namespace game
