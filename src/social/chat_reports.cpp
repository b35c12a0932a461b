#include "social/chat_reports.h"

#include <algorithm>

#include "engine/clock.h"
#include "ui/toast_manager.h"

namespace game {

bool ChatReports::CanSendReportMessage(const std::string& messageId) {
  if (std::ranges::count(_reportedIds, messageId) > 0) {
    ToastManager::ShowTerm("ChatReportedBefore");
    return false;
  }
  if (CountReport()) return true;
  ToastManager::ShowTerm("ChatReportWait");
  return false;
}

// Counts a report. Returns false if there have been too many in the current minute.
bool ChatReports::CountReport() {
  constexpr int maxPerMinute = 10;
  const double now = engine::Clock::Current().SecondsSinceStart();
  if (_countThisMinute == 0) _minuteStartedAt = now;
  if (now - _minuteStartedAt >= 60) {
    _countThisMinute = 0;  // this report isn't counted: the next one starts a new minute
    return true;
  }
  ++_countThisMinute;
  return _countThisMinute <= maxPerMinute;
}

}  // namespace game
