// The time of the game server.
#pragma once

#include <cstdint>
#include <string_view>

#include "shell/double_date.h"

namespace game {

// Calculates the server's current time from the latest time that it has sent. Before the server's first
// response, only the device's time is known.
class TessaryDateTime {
 public:
  static DoubleDate Now();
  // Whether the server's time is known.
  static bool IsSet();
  // Records `serverTime` as the server's current time, for Now() and RecordedServerTime().
  static void UpdateTime(TimePoint serverTime);
  // Adopts the time from a server response. `serverTime`: Unix time in milliseconds, or 0 if the response
  // contains none. `serverLifeTime` is ignored.
  static void UpdateServerTimeAndResetEarnedLifeCount(int64_t serverTime, std::string_view serverLifeTime);
  // Returns the latest time that the server has sent, in this run or an earlier one, in Unix seconds; 0 if
  // there is none.
  static int64_t RecordedServerTime();
  // Discards the server's time.
  static void GoOffline();
  // Returns the number of whole weeks since Constants::WeekStartDate.
  static int GetServerWeek();
};

}  // namespace game
