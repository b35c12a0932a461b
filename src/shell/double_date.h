// A moment by two clocks.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "shell/date_time_extensions.h"

namespace game {

// The time of the server, as far as it is known, and the time of the device, which the player can set. Lives
// and other things that take time compare the first and fall back on the second.
struct DoubleDate {
  Instant OnlineDate = UnsetInstant;
  Instant OfflineDate = UnsetInstant;

  DoubleDate() = default;
  explicit DoubleDate(Instant offline, Instant online = UnsetInstant)
      : OnlineDate(online), OfflineDate(offline) {}
  // From the text that AsString gives; without a text neither date is set, and what is no number counts as 0.
  explicit DoubleDate(const std::optional<std::string>& text);

  bool IsOnlineDateSet() const { return OnlineDate > UnsetInstant; }
  bool IsOfflineDateSet() const { return OfflineDate > UnsetInstant; }
  bool IsNotSet() const { return !IsOnlineDateSet() && !IsOfflineDateSet(); }
  // The online date when there is one, else the offline date.
  Instant EffectiveDate() const { return IsOnlineDateSet() ? OnlineDate : OfflineDate; }

  // Moves the dates that are set.
  void AddTime(Span span);
  void SubstractTime(Span span) { AddTime(-span); }
  // Whether this is earlier, or later by less than the clocks may differ: 120 s between online dates, 30 s
  // between offline dates.
  bool SmallerThan(const DoubleDate& bigger) const;
  // Seconds between both dates, never negative.
  float Diff() const;

  // Both as Unix seconds, "online offline"; 0 for an online date that isn't set.
  std::string AsString() const;
  // For the log.
  std::string ToString() const;

  // A number that is no moment between the years 1 and 9999 is reported and gives the time now.
  static Instant FromUnixTimeInSeconds(int64_t seconds);
  // To the nearest second.
  static int64_t ToUnixTime(Instant instant);
};

// Between the online dates when both have one, else between the offline dates.
Span operator-(const DoubleDate& a, const DoubleDate& b);

}  // namespace game
