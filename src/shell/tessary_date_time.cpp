#include "shell/tessary_date_time.h"

#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "engine/format.h"
#include "engine/per_run.h"
#include "shell/constants.h"
#include "shell/log_manager.h"

namespace game {
namespace {

// What the server said, and what the device's clock said then.
struct Told {
  Instant ServerTime, SetTime;
};
engine::PerRun<std::optional<Told>> told;

}  // namespace

DoubleDate TessaryDateTime::Now() {
  const Instant now = DateTimeExtensions::Now();
  if (!IsSet()) return DoubleDate(now);
  const Span elapsed = std::max(now - (*told)->SetTime, Span(0));
  return DoubleDate(now, (*told)->ServerTime + elapsed);
}

bool TessaryDateTime::IsSet() { return told->has_value(); }

void TessaryDateTime::UpdateTime(Instant serverTime) {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(
      KeyServerPingTime, engine::ToText(DateTimeExtensions::TotalSeconds(serverTime)));
  LogManager::Debug(LogTags::TessaryDateTime, "Time from server is updated as:{0}",
                    DateTimeExtensions::AsText(serverTime));
  told = Told{serverTime, DateTimeExtensions::Now()};
}

void TessaryDateTime::UpdateServerTimeAndResetEarnedLifeCount(int64_t serverTime, std::string_view) {
  if (serverTime > 0) UpdateTime(DateTimeExtensions::FromUnixTimeMiliseconds(serverTime));
}

int64_t TessaryDateTime::RecordedServerTime() {
  return StoredNumber<int64_t>(SimpleDbPropertyDao::Instance()->FindValueByKey(KeyServerPingTime));
}

void TessaryDateTime::GoOffline() { told = std::nullopt; }

int TessaryDateTime::GetServerWeek() {
  const Span since = Now().EffectiveDate() - Constants::WeekStartDate;
  return int(std::chrono::duration_cast<std::chrono::weeks>(since).count());
}

}  // namespace game
