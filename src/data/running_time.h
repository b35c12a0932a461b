// Measures how long the game has been running, independently of the device's clock.
#pragma once

namespace game {

// Counts the seconds that the game has run since the last MarkTime, in this run and in earlier ones.
struct RunningTime {
  // Returns the number of seconds that the game has run since the last MarkTime.
  static double RealtimeSinceMark();
  // Restarts the count of seconds at 0, and stores it immediately.
  static void MarkTime();
  // Saves the running time, so that the next run can continue counting. Called when the game goes to the
  // background or ends.
  static void SaveRunningTime();
};

}  // namespace game
