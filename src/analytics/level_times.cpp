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
constexpr int64_t Hour = 3600, Day = 24 * Hour;  // in seconds

std::string FormatDuration(int64_t seconds) {
  const std::string time =
      engine::Format("{0:00}:{1:00}:{2:00}", seconds % Day / Hour, seconds / 60 % 60, seconds % 60);
  return seconds < Day ? time : engine::Format("{0}.{1}", seconds / Day, time);
}

std::string FormatDate(std::chrono::sys_days date) {
  const std::chrono::year_month_day parts(date);
  return engine::Format("{0}, {1:00} {2} {3}", weekdays[std::chrono::weekday(date).c_encoding()],
                        unsigned(parts.day()), months[unsigned(parts.month()) - 1], int(parts.year()));
}

std::string FormatTimeOfDay(int64_t secondsSinceMidnight) {
  return engine::Format("{0:00}:{1:00}", secondsSinceMidnight / Hour, secondsSinceMidnight / 60 % 60);
}

}  // namespace

LevelTimes::LevelTimes(int64_t started, int64_t ended) {
  const std::chrono::sys_seconds start{std::chrono::seconds(started)};
  const auto date = std::chrono::floor<std::chrono::days>(start);
  Time = FormatDuration(std::max<int64_t>(0, ended - started));
  PlayDate = FormatDate(date);
  PlayHours = FormatTimeOfDay((start - date).count());
}

}  // namespace game
