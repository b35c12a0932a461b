// Points in time and their text formats.
#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <string_view>

namespace game {

using TimePoint = std::chrono::sys_time<std::chrono::milliseconds>;
using TimeSpan = std::chrono::milliseconds;

// Marks a time that isn't set: the beginning of the year 1.
inline constexpr TimePoint UnsetTime = std::chrono::sys_days(std::chrono::year(1) / 1 / 1);

struct DateTimeExtensions {
  // Returns the current time of the device's clock.
  static TimePoint Now();
  static int64_t NowInTotalSeconds() { return TotalSeconds(Now()); }
  // Returns the seconds since 1970, without the fraction.
  static int64_t TotalSeconds(TimePoint timePoint);
  static TimePoint FromUnixTimeMiliseconds(int64_t milliseconds) { return TimePoint(TimeSpan(milliseconds)); }
  // Returns a string such as "2026-12-18 07:05:09".
  static std::string AsText(TimePoint timePoint);
  // Returns minutes and seconds, each with at least two digits. If no time is left, both are "00".
  static std::string FormatTimeLeft(int totalSeconds, std::string_view separator);
};

}  // namespace game
