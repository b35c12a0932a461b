// Settings that A/B tests can change for this player.
#pragma once

namespace game {

// Reads the settings that A/B tests have stored for the player. Without a test, the game behaves as usual.
struct AbDataHelper {
  // Number of extra moves in an offer, or 0 for the usual number.
  static int GetMoveCountAccordingToAB();
  // Whether some offers of extra moves are free: one in FreeEgoInterval().
  static bool IsFreeEgoABAvailable();
  static int FreeEgoInterval();
  // Whether the social tutorial keeps the player on the teams page.
  static bool IsSocialTutorialABAvailable();
};

}  // namespace game
