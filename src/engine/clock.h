// The one place where the time of day is read. (Game time, which counts steps, is Loop::Now.)
#pragma once

#include <atomic>
#include <cstdint>

namespace engine {

// What the device's clock says.
class Clock {
 public:
  virtual ~Clock() = default;

  // The clock that everything reads: the device's, or one that a test drives by hand.
  static Clock& Current();

  // Time of day in UTC since 1970-01-01. The player can set it forwards and backwards.
  virtual int64_t UtcMilliseconds() const = 0;
  // The same in whole seconds.
  int64_t UtcSeconds() const;
  // Seconds since the program started, also those in which the device slept; never goes back.
  virtual double SinceStart() const = 0;
  // How far the device's local time is ahead of UTC at that moment (UTC seconds), in seconds.
  virtual int64_t LocalOffset(int64_t utcSeconds) const = 0;
  // The local time of day now, as seconds since 1970-01-01.
  int64_t LocalSeconds() const { return UtcSeconds() + LocalOffset(UtcSeconds()); }
};

// A clock that stands still until it is told to go on. It is the current clock as long as it lives.
class HandClock : public Clock {
 public:
  // Begins on 2020-01-01 00:00:00 UTC unless told otherwise.
  explicit HandClock(int64_t utcSeconds = 1577836800);
  ~HandClock() override;

  // Time passes.
  void Advance(double seconds);
  // The player sets the time of day; what has passed since the start stays as it is.
  void SetUtcSeconds(int64_t seconds) { _utc = seconds * 1000; }
  void SetLocalOffset(int64_t seconds) { _offset = seconds; }

  int64_t UtcMilliseconds() const override { return _utc; }
  double SinceStart() const override { return _sinceStart; }
  int64_t LocalOffset(int64_t) const override { return _offset; }

 private:
  Clock* _previous;
  std::atomic<int64_t> _utc, _offset{0};
  std::atomic<double> _sinceStart{0};
};

}  // namespace engine
