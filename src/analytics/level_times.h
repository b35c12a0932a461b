// Date, start time and duration of a played level, formatted for statistics services.
#pragma once

#include <cstdint>
#include <string>

namespace game {

struct LevelTimes {
  // Both times are in seconds since 1970, shifted to the local time zone (see Clock::LocalSeconds).
  LevelTimes(int64_t started, int64_t ended);

  std::string Time;       // "00:03:25", or "2.00:03:25" with days
  std::string PlayDate;   // "Tuesday, 22 December 2026"
  std::string PlayHours;  // "20:19"
};

}  // namespace game
