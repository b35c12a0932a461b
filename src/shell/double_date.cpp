#include "shell/double_date.h"

#include "engine/format.h"
#include "shell/log_manager.h"

namespace game {
using namespace std::chrono;

// `text`: both dates in Unix seconds, as "online offline".
DoubleDate::DoubleDate(const std::optional<std::string>& text) {
  if (!text) return;
  const size_t blank = std::min(text->find(' '), text->size());
  const size_t offlineStart = std::min(blank + 1, text->size());
  const int64_t online = engine::ToNumber<int64_t>(text->substr(0, blank)).value_or(0);
  const int64_t offline = engine::ToNumber<int64_t>(text->substr(offlineStart)).value_or(0);
  if (online > 0) OnlineDate = FromUnixTimeInSeconds(online);
  OfflineDate = FromUnixTimeInSeconds(offline);
}

void DoubleDate::AddTime(TimeSpan span) {
  if (IsOnlineDateSet()) OnlineDate += span;
  if (IsOfflineDateSet()) OfflineDate += span;
}

bool DoubleDate::SmallerThan(const DoubleDate& bigger) const {
  const bool online = IsOnlineDateSet() && bigger.IsOnlineDateSet();
  return bigger - *this > (online ? seconds(-120) : seconds(-30));
}

float DoubleDate::Diff() const { return duration<float>(abs(OnlineDate - OfflineDate)).count(); }

std::string DoubleDate::AsString() const {
  return engine::Format("{0} {1}", IsOnlineDateSet() ? ToUnixTime(OnlineDate) : 0, ToUnixTime(OfflineDate));
}

std::string DoubleDate::ToString() const {
  return engine::Format("Online: {0}, Offline: {1} with Diff: {2}", DateTimeExtensions::AsText(OnlineDate),
                        DateTimeExtensions::AsText(OfflineDate), Diff());
}

TimePoint DoubleDate::FromUnixTimeInSeconds(int64_t seconds) {
  constexpr sys_seconds first = sys_days(year(1) / 1 / 1);
  constexpr sys_seconds end = sys_days(year(10000) / 1 / 1);
  if (seconds >= first.time_since_epoch().count() && seconds < end.time_since_epoch().count())
    return sys_seconds(std::chrono::seconds(seconds));
  LogManager::Error(LogTags::TessaryDateTime, "Invalid Unix time: {0}", seconds);
  return DateTimeExtensions::Now();
}

int64_t DoubleDate::ToUnixTime(TimePoint timePoint) {
  return round<seconds>(timePoint).time_since_epoch().count();
}

TimeSpan operator-(const DoubleDate& a, const DoubleDate& b) {
  if (a.IsOnlineDateSet() && b.IsOnlineDateSet()) return a.OnlineDate - b.OnlineDate;
  return a.OfflineDate - b.OfflineDate;
}

}  // namespace game
