// What the A/B tests of this player say.
#pragma once

namespace game {

// Stored with the player's properties; without a test everything is as usual.
struct AbDataHelper {
  // Moves of one offer, or 0 for the usual number.
  static int GetMoveCountAccordingToAB();
  // Whether some offers of moves are free, and from how many one is.
  static bool IsFreeEgoABAvailable();
  static int FreeEgoInterval();
  // Whether the social tutorial holds the player on the page of the teams.
  static bool IsSocialTutorialABAvailable();
};

}  // namespace game
