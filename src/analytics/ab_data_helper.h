// Settings that A/B tests can change for this player.
#pragma once

namespace game {

// Reads the values from the player's stored properties. Without a test, the game behaves as usual.
struct AbDataHelper {
  // Number of moves in an offer, or 0 for the usual number.
  static int GetMoveCountAccordingToAB();
  // Whether some offers of moves are free, and the number of offers from one free offer to the next.
  static bool IsFreeEgoABAvailable();
  static int FreeEgoInterval();
  // Whether the social tutorial keeps the player on the page with the teams.
  static bool IsSocialTutorialABAvailable();
};

}  // namespace game
