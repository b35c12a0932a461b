// For how long the game has run, which no setting of the device's clock changes.
#pragma once

namespace game {

// Counts this run and earlier ones together.
struct RunningTime {
  // Seconds since the last MarkTime.
  static double RealtimeSinceMark();
  // Starts counting anew, and remembers it at once.
  static void MarkTime();
  // Remembers it for the next run. Called when this one is put away or ends.
  static void SaveRealtime();
};

}  // namespace game
