// The time of the game's server.
#pragma once

#include <cstdint>
#include <string_view>

#include "shell/double_date.h"

namespace game {

// Goes on from the last time that the server told. Until it tells one, only the device's time is known.
class TessaryDateTime {
 public:
  static DoubleDate Now();
  // Whether the server told its time in this run.
  static bool IsSet();
  // The server told its time just now.
  static void UpdateTime(Instant serverTime);
  // The same from a reply, in Unix milliseconds; 0 when it doesn't tell.
  static void UpdateServerTimeAndResetEarnedLifeCount(int64_t serverTime, std::string_view serverLifeTime);
  // The last time that the server told, also in an earlier run, in Unix seconds; 0 when there is none.
  static int64_t RecordedServerTime();
  // Forgets the server's time.
  static void GoOffline();
  // Whole weeks since the game's weeks are counted.
  static int GetServerWeek();
};

}  // namespace game
