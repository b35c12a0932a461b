// Who analytics events come from, and who takes them.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/per_run.h"

namespace game {

// The analytics service. Absent numbers and empty texts mean that the event has none; `data` is JSON or
// empty.
class AnalyticsFacade {
 public:
  virtual ~AnalyticsFacade() = default;
  // May be called on the thread that EventSender sends on. What it throws loses this one event.
  virtual void SendEvent(const std::string& n, std::optional<int> l, std::optional<int> v,
                         const std::string& st1, const std::string& st2, const std::string& st3,
                         const std::string& data) = 0;
};

struct LumoAnalytics {
  // None as long as no service is connected. Both are set before EventSender::Start.
  static inline engine::PerRun<std::shared_ptr<AnalyticsFacade>> Facade;
  static inline engine::PerRun<bool> IsActive{false};
  // What the service knows the device by; empty without one.
  static inline engine::PerRun<std::string> AdvertisingId;

  // The session that events belong to; empty until the first long pause.
  static inline engine::PerRun<std::string> SessionId;
  // The player was away for long: what follows counts as another session.
  static void UpdateSessionId();
  // The play of a level that goes on now; empty outside of levels.
  static std::string GameplayId();

  // What the service knows the player by; the same as long as the game is installed. Empty without the
  // service.
  static std::string GetAnalyticsUserId();

  // Connects the service, if it has a key.
  static void Prepare();
  // A level begins: whether the player came back on the first days after the installation. As long as nobody
  // stores when that was (KeyInstallDate), nothing is told.
  static void SendRetentionEvents();
  // Level 25 was won: whether on the first two days.
  static void SendD1Level25();
};

}  // namespace game
