// A point in time, according to the server's clock and the device's clock.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "shell/date_time_extensions.h"

namespace game {

// A moment on two clocks: the server's, if its time is known, and the device's, which the player can change.
// Lives and other timers compare the server's times if possible, otherwise the device's.
struct DoubleDate {
  TimePoint OnlineDate = UnsetTime;
  TimePoint OfflineDate = UnsetTime;

  DoubleDate() = default;
  explicit DoubleDate(TimePoint offline, TimePoint online = UnsetTime)
      : OnlineDate(online), OfflineDate(offline) {}
  // Parses the result of AsString(). Without a string, neither date is set. An invalid number counts as 0.
  explicit DoubleDate(const std::optional<std::string>& text);

  bool IsOnlineDateSet() const { return OnlineDate > UnsetTime; }
  bool IsOfflineDateSet() const { return OfflineDate > UnsetTime; }
  bool IsNotSet() const { return !IsOnlineDateSet() && !IsOfflineDateSet(); }
  // Returns the online date if it is set, otherwise the offline date.
  TimePoint EffectiveDate() const { return IsOnlineDateSet() ? OnlineDate : OfflineDate; }

  // Adds the time span to each date that is set.
  void AddTime(TimeSpan span);
  void SubstractTime(TimeSpan span) { AddTime(-span); }
  // Whether this date is before `bigger` or only slightly after it: by less than 120 s for online dates, or
  // 30 s for offline dates.
  bool SmallerThan(const DoubleDate& bigger) const;
  // Returns the seconds between the online and the offline date, never negative.
  float Diff() const;

  // Returns both dates in Unix seconds, as "online offline". An online date that isn't set is 0.
  std::string AsString() const;
  // Returns both dates as text for the log.
  std::string ToString() const;

  // Converts Unix seconds to a TimePoint. If they are outside the years 1 to 9999, reports an error and
  // returns the current time.
  static TimePoint FromUnixTimeInSeconds(int64_t seconds);
  // Converts to Unix seconds, rounded to the nearest second.
  static int64_t ToUnixTime(TimePoint timePoint);
};

// Returns the difference between the online dates if both are set, otherwise between the offline dates.
TimeSpan operator-(const DoubleDate& a, const DoubleDate& b);

}  // namespace game
