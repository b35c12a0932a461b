// Who analytics events come from, and who takes them.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/per_run.h"

namespace game {

// The analytics service, as each platform has its own library for it.
class AnalyticsFacade {
 public:
  virtual ~AnalyticsFacade() = default;

  // Absent numbers and empty texts mean that the event has none; `data` is JSON or empty. Unlike all else,
  // this may be called on the thread that EventSender sends on. What it throws loses this one event.
  virtual void SendEvent(const std::string& n, std::optional<int> l, std::optional<int> v,
                         const std::string& st1, const std::string& st2, const std::string& st3,
                         const std::string& data) = 0;

  // With the key of the game's account.
  virtual void StartLumoAPISession(const std::string& apiKey) {}
  virtual void StopSession() {}
  virtual void OnPause() {}
  virtual void OnResume() {}
  // What it knows the player by; the same as long as the game is installed.
  virtual std::string GetAnalyticsUserId() { return {}; }
  // What adverts know the device by. The answer comes later, on the main thread, or never.
  virtual void RequestAdvertisingId(std::function<void(const std::string& adId)> received) {}
  // The player's data were reset, for another account; or all that the game has stored is gone.
  virtual void ResetApplicationUserId() {}
  virtual void ClearData() {}
};

struct LumoAnalytics {
  // None as long as no service is connected. Both are set before EventSender::Start. Without its key, a
  // platform's library isn't connected either.
  static inline engine::PerRun<std::shared_ptr<AnalyticsFacade>> Facade;
  static inline engine::PerRun<bool> IsActive{false};
  // Empty until the service tells it.
  static inline engine::PerRun<std::string> AdvertisingId;
  // What the game server and events know the device by: nothing, in this build.
  static std::string GetDeviceId() { return {}; }

  // The session that events belong to.
  static inline engine::PerRun<std::string> SessionId;
  // The player was away for long: what follows counts as another session.
  static void UpdateSessionId();
  // The play of a level that goes on now; empty outside of levels.
  static std::string GameplayId();

  // What the service knows the player by; empty without it.
  static std::string GetAnalyticsUserId();

  // Begins the first session, and connects the service if it has a key.
  static void Prepare();
  // Passes on what goes without further words, if there is a service:
  //   LumoAnalytics::Tell(&AnalyticsFacade::OnPause);
  static void Tell(void (AnalyticsFacade::*what)()) {
    if (*Facade) (Facade->get()->*what)();
  }
  // A level begins: whether the player came back on the first days after the installation. As long as nobody
  // stores when that was (KeyInstallDate), nothing is told.
  static void SendRetentionEvents();
  // Level 25 was won: whether on the first two days.
  static void SendD1Level25();
};

}  // namespace game
