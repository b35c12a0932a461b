// A/B tests, which give some players different values or levels to find out what works better.
#pragma once

#include <string_view>

namespace game {

// Applies the A/B tests that a service lists for this player. Each test is applied once per installation,
// either immediately or at a certain level. Its values come from a file (see variant_processors.h).
struct QuinteraAB {
  // Requests the list of A/B tests for this player. Called as soon as the game server knows the player. Does
  // nothing without an address and a key.
  static void FetchABTests();
  // Applies the tests that were waiting for the player to reach the current level.
  static void ProcessWaitingABList();

  // Handles the tests in a response: applies those that are due, stores those for later levels, and drops the
  // rest.
  static void Consume(std::string_view response);
};

}  // namespace game
