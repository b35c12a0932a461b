// What goes on while the game is put away, comes back and ends.
#pragma once

namespace game {

class FocusListener {
 public:
  // For how many seconds the game has run since the last MarkTime, this run and earlier ones together. The
  // player can't change it by setting the clock.
  static double RealtimeSinceMark();
  // Starts counting anew, and remembers it at once.
  static void MarkTime();
  // Remembers that a level is being played, and that it has ended. Who starts the game with that mark still
  // there gets back the life that a crash has cost.
  static void SetGamePlayCrash();
  static void ResetGamePlayCrash();
};

}  // namespace game
