// The way from the start of the program to the first scene of the game.
#pragma once

namespace game {

class StartSceneController {
 public:
  // Whether the game was opened for the first time today, by the player's clock. Counts the days on which it
  // was opened ("ContinuousOpenGameDays").
  static bool IsFirstOpenGameToday();
};

}  // namespace game
