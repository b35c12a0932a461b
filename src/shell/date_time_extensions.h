// Moments and how they are written.
#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <string_view>

namespace game {

// A moment of UTC.
using Instant = std::chrono::sys_time<std::chrono::milliseconds>;
using Span = std::chrono::milliseconds;

// The beginning of the year 1: no moment at all.
inline constexpr Instant UnsetInstant = std::chrono::sys_days(std::chrono::year(1) / 1 / 1);

struct DateTimeExtensions {
  // The device's clock now.
  static Instant Now();
  static int64_t NowInTotalSeconds() { return TotalSeconds(Now()); }
  // Whole seconds since 1970, rounded towards 1970.
  static int64_t TotalSeconds(Instant instant);
  static Instant FromUnixTimeMiliseconds(int64_t milliseconds) { return Instant(Span(milliseconds)); }
  // "2026-12-18 07:05:09".
  static std::string AsText(Instant instant);
  // Minutes and seconds, each with at least two digits; "00" for both when no time is left.
  static std::string FormatTimeLeft(int totalSeconds, std::string_view separator);
};

}  // namespace game
