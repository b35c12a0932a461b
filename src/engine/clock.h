// The only source of the current date and time. (Game time, which counts steps, is Loop::Now.)
#pragma once

#include <atomic>
#include <cstdint>

namespace engine {

// Interface to the device's clock.
class Clock {
 public:
  virtual ~Clock() = default;

  // Returns the clock in use: the device's, or a FakeClock that is driven by the test.
  static Clock& Current();

  // Current time in UTC, as milliseconds since 1970-01-01. The player can set the clock forwards and
  // backwards.
  virtual int64_t UtcMilliseconds() const = 0;
  // Current time in UTC, as whole seconds since 1970-01-01.
  int64_t UtcSeconds() const;
  // Seconds since the program started, including the time when the device was asleep. Never decreases.
  virtual double SecondsSinceStart() const = 0;
  // Number of seconds by which the device's local time is ahead of UTC at the time `utcSeconds`.
  virtual int64_t LocalOffset(int64_t utcSeconds) const = 0;
  // Current local time, as seconds since 1970-01-01.
  int64_t LocalSeconds() const { return UtcSeconds() + LocalOffset(UtcSeconds()); }
};

// A clock driven by the test. While it exists, Clock::Current() returns it.
class FakeClock : public Clock {
 public:
  // Starts at `utcSeconds`, which is 2020-01-01 00:00:00 UTC by default.
  explicit FakeClock(int64_t utcSeconds = 1577836800);
  ~FakeClock() override;

  void Advance(double seconds);
  // Sets the date and time, as if the player had changed them in the device's settings. SecondsSinceStart
  // isn't affected.
  void SetUtcSeconds(int64_t seconds) { _utc = seconds * 1000; }
  void SetLocalOffset(int64_t seconds) { _offset = seconds; }

  int64_t UtcMilliseconds() const override { return _utc; }
  double SecondsSinceStart() const override { return _secondsSinceStart; }
  int64_t LocalOffset(int64_t) const override { return _offset; }

 private:
  Clock* _previous;
  std::atomic<int64_t> _utc, _offset{0};
  std::atomic<double> _secondsSinceStart{0};
};

}  // namespace engine
