#include "shell/date_time_extensions.h"

#include <algorithm>

#include "engine/clock.h"
#include "engine/format.h"

namespace game {
using namespace std::chrono;

TimePoint DateTimeExtensions::Now() {
  return TimePoint(TimeSpan(engine::Clock::Current().UtcMilliseconds()));
}

int64_t DateTimeExtensions::TotalSeconds(TimePoint timePoint) {
  return duration_cast<seconds>(timePoint.time_since_epoch()).count();
}

std::string DateTimeExtensions::AsText(TimePoint timePoint) {
  const auto day = floor<days>(timePoint);
  const year_month_day date(day);
  const hh_mm_ss time(floor<seconds>(timePoint - day));
  return engine::Format("{0:0000}-{1:00}-{2:00} {3:00}:{4:00}:{5:00}", int(date.year()),
                        unsigned(date.month()), unsigned(date.day()), time.hours().count(),
                        time.minutes().count(), time.seconds().count());
}

std::string DateTimeExtensions::FormatTimeLeft(int totalSeconds, std::string_view separator) {
  totalSeconds = std::max(totalSeconds, 0);
  return engine::Format("{0:00}{1}{2:00}", totalSeconds / 60, separator, totalSeconds % 60);
}

}  // namespace game
