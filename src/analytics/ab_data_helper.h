// Settings that A/B tests can change for this player.
#pragma once

namespace game {

// Reads the settings that A/B tests have stored for the player. Without a test, the game behaves as usual.
struct AbDataHelper {
  // Number of extra moves in an offer, or 0 for the usual number.
  static int GetMoveCountAccordingToAB();
  // Whether some offers of extra moves are free.
  static bool IsFreeEgoABAvailable();
  // Interval between free offers of extra moves: 20 means that every 20th offer is free. Only the first offer
  // in each attempt at a level counts.
  static int FreeEgoInterval();
  // Whether the social tutorial keeps the player on the teams page until they have joined a team.
  static bool IsSocialTutorialABAvailable();
};

}  // namespace game
