#include "analytics/lumo_analytics.h"

#include "analytics/attribution_event_helper.h"
#include "analytics/event_sender.h"
#include "analytics/facebook_events.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "engine/format.h"
#include "engine/preferences.h"
#include "shell/addresses.h"
#include "shell/date_time_extensions.h"
#include "shell/guid.h"
#include "shell/log_manager.h"

namespace game {
namespace {

constexpr std::string_view UserIdKey = "Editor_S";

// Notes in the log what the service would be told.
struct EditorAnalyticsProxy : AnalyticsFacade {
  void SendEvent(const std::string& n, std::optional<int>, std::optional<int>, const std::string&,
                 const std::string&, const std::string&, const std::string& data) override {
    LogManager::Debug(LogTags::LumoAnalytics, "Event {0} sent. {1}", n, data);
  }
};

double HoursSinceInstall() {
  const auto* properties = SimpleDbPropertyDao::Instance();
  const auto stored = properties ? properties->FindValueByKey(KeyInstallDate) : std::nullopt;
  const int64_t installed = engine::ToNumber<int64_t>(stored.value_or("")).value_or(0);
  const Span since = DateTimeExtensions::Now() - DateTimeExtensions::FromUnixTimeMiliseconds(installed);
  return double(since.count()) / 3'600'000;
}

}  // namespace

std::string LumoAnalytics::GetAnalyticsUserId() {
  if (!*Facade) return {};
  engine::Preferences& preferences = engine::Preferences::Current();
  if (!preferences.HasKey(UserIdKey)) preferences.SetString(UserIdKey, NewGuid());
  return preferences.GetString(UserIdKey);
}

void LumoAnalytics::Prepare() {
  if (Key("Analytics").empty()) return;
  Facade = std::make_shared<EditorAnalyticsProxy>();
  IsActive = true;
  EventSender::Start();
}

// One mark for each of the first two days, three more for the third.
void LumoAnalytics::SendRetentionEvents() {
  const double hours = HoursSinceInstall();
  if (hours < 24 || hours >= 96) return;
  SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
  std::string marks = properties.FindValueByKey(KeyDaysRetention, "").value_or("");
  if (hours < 48 && marks.empty()) {
    AttributionEventHelper::SendDay1Retention();
    marks = "1";
  } else if (hours >= 48 && hours < 72 && marks.size() == 1) {
    marks = "11";
  } else if (hours >= 72 && marks.size() < 3) {
    AttributionEventHelper::SendDay3Retention();
    if (marks.size() == 2) AttributionEventHelper::Send3DaysRetention();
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
