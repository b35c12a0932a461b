#include "analytics/lumo_analytics.h"

#include "analytics/attribution_event_helper.h"
#include "analytics/event_sender.h"
#include "analytics/facebook_events.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "data/database_manager.h"
#include "data/keys.h"
#include "data/reset_manager.h"
#include "data/simple_db_property_dao.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/guard.h"
#include "engine/preferences.h"
#include "shell/addresses.h"
#include "shell/date_time_extensions.h"
#include "shell/guid.h"
#include "shell/log_manager.h"
#include "shell/task.h"

namespace game {
namespace {

constexpr std::string_view UserIdKey = "Editor_S";

// Stands in for the service's library in builds without it, and logs everything that would be sent.
class EditorAnalyticsProxy : public AnalyticsFacade {
 public:
  void StartLumoAPISession(const std::string&) override { Log("LumoAPI Session Started."); }
  void StopSession() override { Log("Session Stopped."); }
  void SendEvent(const std::string& n, std::optional<int>, std::optional<int>, const std::string&,
                 const std::string&, const std::string&, const std::string& data) override {
    Log("Event " + n + " sent. " + data);
  }
  std::string GetAnalyticsUserId() override;
  void RequestAdvertisingId(std::function<void(const std::string&)> onReceived) override {
    Log("Advertising id requested...");
    StartTask(RespondLater(std::move(onReceived)), LifeTime::App);
  }
  void ResetApplicationUserId() override { Log("Application user id is reset."); }
  void ClearData() override { Log("ClearData is called."); }

 private:
  static void Log(const std::string& line) { LogManager::Debug(LogTags::LumoAnalytics, line); }
  static engine::Routine RespondLater(std::function<void(const std::string&)> onReceived) {
    co_await engine::Seconds(3);
    onReceived("test-ad-id-123");
  }
};

// Returns an id for this device: the time of the first call, in seconds since the year 1. That is unique
// enough for tests; real players get their ids from the service's library.
std::string EditorAnalyticsProxy::GetAnalyticsUserId() {
  constexpr double until1970 = 62'135'596'800;
  engine::Preferences& preferences = engine::Preferences::Current();
  if (!preferences.HasKey(UserIdKey)) {
    const engine::Clock& clock = engine::Clock::Current();
    const double local =
        double(clock.UtcMilliseconds()) / 1000 + double(clock.LocalOffset(clock.UtcSeconds()));
    preferences.SetString(UserIdKey, engine::ToText(until1970 + local));
  }
  return preferences.GetString(UserIdKey);
}

// Returns the hours since 1970 as long as no code stores KeyInstallDate. Until then, the events about the
// first days after the installation are never sent.
double HoursSinceInstall() {
  const auto stored = SimpleDbPropertyDao::Instance()->FindValueByKey(KeyInstallDate);
  const int64_t installed = engine::ToNumber<int64_t>(stored.value_or("")).value_or(0);
  const TimeSpan since = DateTimeExtensions::Now() - DateTimeExtensions::FromUnixTimeMiliseconds(installed);
  return double(since.count()) / 3'600'000;
}

void SubscribeToResets() {
  ResetManager& resets = *ResetManager::Instance();
  resets.AccountDataDeleted.Subscribe([](int64_t) {
    DatabaseManager::Instance()->AfterCommit(
        [] { LumoAnalytics::Notify(&AnalyticsFacade::ResetApplicationUserId); });
  });
  resets.Wiped.Subscribe([] { LumoAnalytics::Notify(&AnalyticsFacade::ClearData); });
}

}  // namespace

std::string LumoAnalytics::GetAnalyticsUserId() {
  std::string id;
  if (*Facade) engine::RunGuarded("Analytics", [&] { id = (*Facade)->GetAnalyticsUserId(); });
  return id;
}

void LumoAnalytics::Prepare() {
  UpdateSessionId();
  const std::string key = Key("Analytics");
  if (key.empty()) {
    Facade = nullptr;
    return;
  }
  if (!*Facade) Facade = std::make_shared<EditorAnalyticsProxy>();
  const bool isRestart = *IsActive;  // the game starts again after a wipe
  IsActive = true;
  engine::RunAllGuarded(
      "Analytics",
      {[&] { (*Facade)->StartLumoAPISession(key); },
       [] { (*Facade)->RequestAdvertisingId([](const std::string& adId) { AdvertisingId = adId; }); }});
  if (!isRestart) SubscribeToResets();
  EventSender::Start();
}

// Sends an event if the player has returned on the first day after the installation, another one on the third
// day, and one more if they have returned on all of the first three days. KeyDaysRetention records the
// progress, so that each event is sent only once.
void LumoAnalytics::SendRetentionEvents() {
  const double daysSinceInstall = HoursSinceInstall() / 24;
  if (daysSinceInstall < 1 || daysSinceInstall >= 4) return;
  const int day = int(daysSinceInstall);
  SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
  // The stored text has one character for each day in a row on which the player has returned. When all events
  // have been sent, it has three or more.
  std::string marks = properties.FindValueByKey(KeyDaysRetention, "").value_or("");
  const size_t daysInRow = marks.size();
  if (day == 1 && daysInRow == 0) {
    AttributionEventHelper::SendDay1Retention();
    marks = "1";
  } else if (day == 2 && daysInRow == 1) {
    marks = "11";
  } else if (day == 3 && daysInRow < 3) {
    AttributionEventHelper::SendDay3Retention();
    if (daysInRow == 2) AttributionEventHelper::Send3DaysRetention();
    marks += "111";
  } else {
    return;
  }
  properties.UpdateOrCreateValueByKey(KeyDaysRetention, marks);
}

void LumoAnalytics::SendD1Level25() {
  if (HoursSinceInstall() >= 48) return;
  AttributionEventHelper::SendD1Level25EndEvent();
  FacebookEvents::SendAchievedLevel(25);
}

void LumoAnalytics::UpdateSessionId() { SessionId = NewGuid(); }

std::string LumoAnalytics::GameplayId() {
  const Level* level = LevelBuilder::ActiveLevel();
  return level ? level->GameId : std::string();
}

}  // namespace game
