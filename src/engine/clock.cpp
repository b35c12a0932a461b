#include "engine/clock.h"

#include <chrono>
#include <cmath>
#include <ctime>

#ifdef __APPLE__  // where this clock also continues during sleep
#define CLOCK_BOOTTIME CLOCK_MONOTONIC_RAW
#endif

namespace engine {
namespace {

class DeviceClock : public Clock {
 public:
  int64_t UtcMilliseconds() const override {
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::floor<std::chrono::milliseconds>(now).count();
  }

  double SecondsSinceStart() const override { return SecondsSinceBoot() - _start; }

  int64_t LocalOffset(int64_t utcSeconds) const override {
    const std::time_t time = utcSeconds;
    std::tm local{};
    return localtime_r(&time, &local) ? local.tm_gmtoff : 0;
  }

 private:
  // Returns the seconds since the device was started. Unlike std::chrono::steady_clock, this clock continues
  // while the device sleeps.
  static double SecondsSinceBoot() {
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
  }

  const double _start = SecondsSinceBoot();
};

DeviceClock device;
std::atomic<Clock*> current = &device;

}  // namespace

Clock& Clock::Current() { return *current; }

int64_t Clock::UtcSeconds() const {
  const int64_t time = UtcMilliseconds();
  return time / 1000 - (time % 1000 < 0);
}

FakeClock::FakeClock(int64_t utcSeconds) : _previous(current.exchange(this)), _utc(utcSeconds * 1000) {}

FakeClock::~FakeClock() { current = _previous; }

void FakeClock::Advance(double seconds) {
  _utc += std::llround(seconds * 1000);
  _secondsSinceStart = _secondsSinceStart + seconds;
}

}  // namespace engine
