#include "data/tessary_date_time.h"

#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/guard.h"
#include "engine/per_run.h"
#include "shell/constants.h"
#include "shell/log_manager.h"

namespace game {
namespace {

// The time that the server has sent, and when it arrived, in seconds since the program started. The device's
// clock isn't used for this, because the player may change it in the meantime.
struct ReceivedTime {
  TimePoint ServerTime;
  double ReceivedAt;
};
engine::PerRun<std::optional<ReceivedTime>> receivedTime;

double SecondsSinceStart() { return engine::Clock::Current().SecondsSinceStart(); }

}  // namespace

DoubleDate TessaryDateTime::Now() {
  const TimePoint now = DateTimeExtensions::Now();
  if (!IsSet()) return DoubleDate(now);
  const std::chrono::duration<double> elapsed(SecondsSinceStart() - (*receivedTime)->ReceivedAt);
  return DoubleDate(now, (*receivedTime)->ServerTime + std::chrono::duration_cast<TimeSpan>(elapsed));
}

bool TessaryDateTime::IsSet() { return receivedTime->has_value(); }

void TessaryDateTime::UpdateTime(TimePoint serverTime) {
  LogManager::Debug(LogTags::TessaryDateTime, "Time from server is updated as:{0}",
                    DateTimeExtensions::AsText(serverTime));
  receivedTime = ReceivedTime{serverTime, SecondsSinceStart()};
  engine::RunGuarded("TessaryDateTime", [&] {  // if the disk is full, the time is only known in this run
    SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(
        KeyServerPingTime, engine::ToText(DateTimeExtensions::TotalSeconds(serverTime)));
  });
}

void TessaryDateTime::UpdateServerTimeAndResetEarnedLifeCount(int64_t serverTime, std::string_view) {
  if (serverTime > 0) UpdateTime(DateTimeExtensions::FromUnixTimeMiliseconds(serverTime));
}

int64_t TessaryDateTime::RecordedServerTime() {
  return NumberOrZero<int64_t>(SimpleDbPropertyDao::Instance()->FindValueByKey(KeyServerPingTime));
}

void TessaryDateTime::GoOffline() { receivedTime = std::nullopt; }

int TessaryDateTime::GetServerWeek() {
  const TimeSpan since = Now().EffectiveDate() - Constants::WeekStartDate;
  return int(std::chrono::duration_cast<std::chrono::weeks>(since).count());
}

}  // namespace game
