#include "social/chat_reports.h"

#include <algorithm>

#include "engine/clock.h"
#include "ui/toast_manager.h"

namespace game {

bool ChatReports::CanSendReportMessage(const std::string& messageId) {
  constexpr int mostInAMinute = 10;
  if (std::ranges::count(_reported, messageId) > 0) {
    ToastManager::Say("ChatReportedBefore");
    return false;
  }
  const double now = engine::Clock::Current().SinceStart();
  if (_count == 0) _minuteBegan = now;
  if (now - _minuteBegan >= 60) {
    _count = 0;  // the next report starts a new minute
    return true;
  }
  if (++_count <= mostInAMinute) return true;
  ToastManager::Say("ChatReportWait");
  return false;
}

}  // namespace game
