#include "analytics/level_times.h"

#include <algorithm>
#include <chrono>
#include <string_view>

#include "engine/format.h"

namespace game {
namespace {

constexpr std::string_view weekdays[] = {"Sunday",   "Monday", "Tuesday", "Wednesday",
                                         "Thursday", "Friday", "Saturday"};
constexpr std::string_view months[] = {"January", "February", "March",     "April",   "May",      "June",
                                       "July",    "August",   "September", "October", "November", "December"};
constexpr int64_t Hour = 3600, Day = 24 * Hour;

}  // namespace

LevelTimes::LevelTimes(int64_t started, int64_t ended) {
  using namespace std::chrono;
  const int64_t seconds = std::max<int64_t>(0, ended - started);
  Time = engine::Format("{0:00}:{1:00}:{2:00}", seconds % Day / Hour, seconds / 60 % 60, seconds % 60);
  if (seconds >= Day) Time = engine::Format("{0}.{1}", seconds / Day, Time);
  const sys_seconds start{std::chrono::seconds(started)};
  const sys_days date = floor<days>(start);
  const year_month_day day(date);
  PlayDate = engine::Format("{0}, {1:00} {2} {3}", weekdays[weekday(date).c_encoding()], unsigned(day.day()),
                            months[unsigned(day.month()) - 1], int(day.year()));
  const int64_t sinceMidnight = (start - date).count();
  PlayHours = engine::Format("{0:00}:{1:00}", sinceMidnight / Hour, sinceMidnight / 60 % 60);
}

}  // namespace game
