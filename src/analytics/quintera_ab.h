// A/B tests, which give some players different values or levels to find out what works better.
#pragma once

#include <string_view>

namespace game {

// Applies the A/B tests that a service lists for this player. Each test is applied once per installation,
// either immediately or at a certain level. Its values come from a file (see variant_processors.h).
struct QuinteraAB {
  // Requests the list of A/B tests for this player. Called as soon as the player's user id is known. Does
  // nothing if the address or the key of the A/B test service is missing.
  static void FetchABTests();
  // Applies the stored A/B tests that are due at the highest level that the player has won. Called when the
  // map opens.
  static void ProcessWaitingABList();

  // Handles the list of A/B tests in the service's response: applies those that are due, stores those for
  // later levels, and ignores the rest.
  static void Consume(std::string_view response);
};

}  // namespace game
