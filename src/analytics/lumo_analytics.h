// The analytics service, and the ids that it uses for the player and the session.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/per_run.h"

namespace game {

// Interface to the library of the analytics service, which differs by platform.
class AnalyticsFacade {
 public:
  virtual ~AnalyticsFacade() = default;

  // Sends an event. Arguments that the event doesn't use are empty. `data`: a JSON object, or empty. Unlike
  // all other functions, this one can be called on EventSender's thread. If it throws, only this event is
  // lost.
  virtual void SendEvent(const std::string& n, std::optional<int> l, std::optional<int> v,
                         const std::string& st1, const std::string& st2, const std::string& st3,
                         const std::string& data) = 0;

  // `apiKey`: the value of "Analytics" in keys.json.
  virtual void StartLumoAPISession(const std::string& apiKey) {}
  virtual void StopSession() {}
  virtual void OnPause() {}
  virtual void OnResume() {}
  // Returns the service's id for the player, which stays the same as long as the game is installed.
  virtual std::string GetAnalyticsUserId() { return {}; }
  // Requests the device's advertising id. `onReceived` is called later on the main thread, or never.
  virtual void RequestAdvertisingId(std::function<void(const std::string& adId)> onReceived) {}
  // ResetApplicationUserId is called when the player's data has been reset for another account, ClearData
  // when all data of the game has been deleted. The game itself never sets an application user id.
  virtual void ResetApplicationUserId() {}
  virtual void ClearData() {}
};

struct LumoAnalytics {
  // `Facade`: the connected service, or null. `IsActive`: whether a service is connected. Both are set before
  // EventSender::Start.
  static inline engine::PerRun<std::shared_ptr<AnalyticsFacade>> Facade;
  static inline engine::PerRun<bool> IsActive{false};
  // Advertising id of the device. Empty until the service has sent it.
  static inline engine::PerRun<std::string> AdvertisingId;
  // Id of the device for the game server and for events. Empty in this build.
  static std::string GetDeviceId() { return {}; }

  // Id of the session to which events belong.
  static inline engine::PerRun<std::string> SessionId;
  // Starts a new session with a new id. Called at startup. Also called when the game goes to the background,
  // but not within ten minutes of startup or of the previous time.
  static void UpdateSessionId();
  // Id of the current attempt at a level; empty outside levels.
  static std::string GameplayId();

  // The service's id for the player; empty if there is no service or it fails.
  static std::string GetAnalyticsUserId();

  // Starts the first session, and connects the service if it has a key.
  static void Prepare();
  // Calls a function of the analytics service, if one is connected:
  //   LumoAnalytics::Notify(&AnalyticsFacade::OnPause);
  static void Notify(void (AnalyticsFacade::*notification)()) {
    if (*Facade) (Facade->get()->*notification)();
  }
  // Called when a level starts. Reports whether the player has returned in the first days after the
  // installation. Has no effect yet, because no code stores the time of the installation (KeyInstallDate).
  static void SendRetentionEvents();
  // Reports that the player has won level 25, if the game was installed less than two days ago.
  static void SendD1Level25();
};

}  // namespace game
