// When and how long a level was played, as statistics want to hear it.
#pragma once

#include <cstdint>
#include <string>

namespace game {

struct LevelTimes {
  // Local seconds since 1970.
  LevelTimes(int64_t started, int64_t ended);

  std::string Time;       // "00:03:25", with days before it when it took that long
  std::string PlayDate;   // "Tuesday, 22 December 2026"
  std::string PlayHours;  // "20:19"
};

}  // namespace game
