#include "social/chat_reports.h"

#include <algorithm>

#include "engine/clock.h"
#include "ui/toast_manager.h"

namespace game {

bool ChatReports::CanSendReportMessage(const std::string& messageId) {
  constexpr int maxPerMinute = 10;
  if (std::ranges::count(_reportedIds, messageId) > 0) {
    ToastManager::ShowTerm("ChatReportedBefore");
    return false;
  }
  const double now = engine::Clock::Current().SecondsSinceStart();
  if (_count == 0) _minuteStartedAt = now;
  if (now - _minuteStartedAt >= 60) {
    _count = 0;  // the next report starts a new minute
    return true;
  }
  if (++_count <= maxPerMinute) return true;
  ToastManager::ShowTerm("ChatReportWait");
  return false;
}

}  // namespace game
