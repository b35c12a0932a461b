#include "app/notifications.h"

#include <string>
#include <string_view>

#include "backend/backend_caller.h"
#include "data/chest_helper.h"
#include "data/daily_bonus_helper.h"
#include "data/fast_properties_helper.h"
#include "data/inbox_dao.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/level_helper.h"
#include "data/life_status_helper.h"
#include "data/preference_keys.h"
#include "data/simple_db_property_dao.h"
#include "engine/chance.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/guard.h"
#include "engine/loop.h"
#include "engine/preferences.h"
#include "engine/texts.h"
#include "events/general_event_manager.h"
#include "league/champions_league_helper.h"
#include "shell/log_manager.h"
#include "shell/tessary_native_tools.h"

namespace game {
namespace {

constexpr int Minute = 60, Hour = 3600, Day = 86400;

// How to treat a notification that would appear at night.
enum class Night { Dropped, Moved, Allowed };

int64_t LocalSeconds(int64_t delay = 0) {
  const int64_t utc = engine::Clock::Current().UtcSeconds() + delay;
  return utc + engine::Clock::Current().LocalOffset(utc);
}

int HourAfter(int64_t delay) { return int(LocalSeconds(delay) % Day / Hour); }

// Schedules a notification. Returns false if it was dropped.
bool Plan(int id, int64_t delay, Night night, std::string_view message, std::string_view title = {}) {
  if (HourAfter(delay) < 10 && night == Night::Dropped) return false;
  while (HourAfter(delay) < 10 && night == Night::Moved) delay += Hour;
  LogManager::Debug(LogTags::Notification, "{0} set. Delay: {1}", message, delay);
  TessaryNativeTools::Instance()->CreateLocalNotification(
      {id, int(delay), engine::Term(message), title.empty() ? "" : engine::Term(title)});
  return true;
}

void PlanComeBack() {
  const int64_t minute = LocalSeconds() % Day / Minute;
  // Leaves out the first reminder if it would appear together with tomorrow's daily bonus.
  if (minute < 18 * 60 + 50 || minute > 18 * 60 + 59) Plan(2, 1 * Day, Night::Moved, "NotifDay1");
  Plan(3, 2 * Day, Night::Moved, "NotifDay2");
  Plan(4, 3 * Day, Night::Moved, "NotifDay3");
  Plan(5, 7 * Day, Night::Moved, "NotifDay7");
  Plan(8, 14 * Day, Night::Moved, "NotifDay7");
  Plan(9, 28 * Day, Night::Moved, "NotifDay7");
}

void PlanLives() {
  LifeStatusHelper& lives = *LifeStatusHelper::Instance();
  if (const int unlimited = lives.GetUnlimitedLifeTime(); unlimited > 0) {
    if (unlimited - 2 * Hour >= 6) Plan(10, unlimited - 2 * Hour, Night::Dropped, "NotifUnlimitedLives");
    return;
  }
  const LifeData now = lives.CurrentLifeData();
  const int missing = lives.MaximumLifes() - now.LivesCount;
  if (missing <= 0) return;
  const int64_t others = int64_t(missing - 1) * lives.CurrentFillDuration();
  Plan(1, now.TimeLeft + others + 10, Night::Dropped, "NotifAllLives");
  if (now.LivesCount <= 0) Plan(0, now.TimeLeft + 5, Night::Dropped, "NotifFirstLife");
}

void PlanAskLives() {
  if (LifeStatusHelper::Instance()->BelongToRewardServer()) return;  // teams can't give lives in cash mode
  const FastPropertiesHelper& properties = *FastPropertiesHelper::Instance();
  const int64_t left = properties.GetAskLifeAvailableTime() - engine::Clock::Current().UtcSeconds();
  const bool mayAsk = InboxDAO::Instance()->GetCount() < InboxDAO::INBOX_LIVES_SOFT_LIMIT;
  if (properties.IsInSocialTeam() && mayAsk && left >= 1) Plan(7, left, Night::Dropped, "NotifAskLife");
}

// Reminder of something that is waiting for the player, such as a full chest. Only one reminder is scheduled
// at a time, and each at most once a day.
struct Reminder {
  StoredKey Key;
  int Id;
  Night InTheNight;
  std::string_view Message;
  bool (*Waits)();
};

constexpr Reminder inbox{KeyInboxNotification, 10, Night::Dropped, "NotifInboxLife", [] {
                           LifeStatusHelper& lives = *LifeStatusHelper::Instance();
                           return !lives.BelongToRewardServer() && lives.CurrentLifeData().LivesCount <= 0 &&
                                  InboxDAO::Instance()->GetCount() > 0;
                         }};
constexpr Reminder starChest{KeyStarNotification, 12, Night::Moved, "NotifStarChest", [] {
                               return InventoryHelper::Instance()->GetItemAmount(InventoryItemType::Stars) >=
                                      ChestHelper::StarChestCollectCount;
                             }};
constexpr Reminder tavoChest{
    KeyTavoNotification, 11, Night::Moved, "NotifTavoChest",
    [] { return ChestHelper::Instance()->UserHasTavoChest() && !ChampionsLeagueHelper::ShouldShowRank(); }};

// Schedules a reminder. Returns false if nothing is waiting, or if the last reminder was less than a day ago.
// A reminder that was scheduled within the last minute hasn't appeared yet and was cancelled, so it is
// scheduled again.
bool PlanReminder(const Reminder& reminder) {
  SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
  const int64_t now = engine::Clock::Current().UtcSeconds();
  const auto next = StoredNumber<int64_t>(properties.FindValueByKey(reminder.Key));
  if ((now <= next && now >= next - Day) || !reminder.Waits()) return false;
  if (!Plan(reminder.Id, Minute, reminder.InTheNight, reminder.Message)) return false;
  engine::Guarded("Notifications", [&] {  // if the disk is full, the reminder may be repeated
    properties.UpdateOrCreateValueByKey(reminder.Key, engine::ToText(now + Day + Minute));
  });
  return true;
}

void PlanOneReminder() {
  const bool inboxFirst = engine::Chance::Looks().Value() < 0.5f;
  const Reminder* order[] = {&inbox, &starChest, &tavoChest};
  if (!inboxFirst) std::swap(order[0], order[2]);
  for (const Reminder* reminder : order)
    if (PlanReminder(*reminder)) return;
}

// The bonus comes from the game server: without one, there is no notification.
void PlanDailyBonus() {
  if (!BackendCaller::HasServer() ||
      LevelHelper::Instance()->GetHighestLevelUserWon() < DailyBonusHelper::MinLevel)
    return;
  const int64_t untilToday = 18 * Hour + 55 * Minute - LocalSeconds() % Day / Minute * Minute;
  const bool today = untilToday >= 1 && DailyBonusHelper::Instance()->IsDailyBonusAvailable();
  Plan(13, untilToday + (today ? 0 : Day), Night::Allowed, "NotifDailyBonus", "NotifDailyBonusTitle");
}

// Schedules nothing if the event is over. A notification about its last hours can't wait until the morning,
// so it is dropped at night.
void PlanEvent(const EventReminders& event) {
  for (const EventReminder& reminder : event.Messages) {
    const int delay = event.SecondsLeft + 5 - reminder.SecondsBefore;
    const bool canWait = reminder.SecondsBefore == 0 || reminder.SecondsBefore >= Day;
    if (event.SecondsLeft > 0 && delay > 0)
      Plan(reminder.Id, delay, canWait ? Night::Moved : Night::Dropped, reminder.Message,
           std::string(reminder.Message) + "Title");
  }
}

engine::PerRun<uint64_t> lastPlan;  // frame number

}  // namespace

void Notifications::Prepare() {
  const uint64_t frame = engine::Loop::Instance()->FrameNumber();
  if (frame == lastPlan) return;
  lastPlan = frame;
  TessaryNativeTools::Instance()->CancelNotifications();
  if (engine::Preferences::Current().GetInt(PreferenceKeys::NOTIFICATIONS_FLAG, 1) == 0) return;
  PlanComeBack();
  PlanLives();
  if (LevelHelper::Instance()->GetHighestLevelUserWon() >= 20) {
    PlanAskLives();
    PlanOneReminder();
  }
  PlanDailyBonus();
  if (const auto* events = GeneralEventManager::Instance())
    for (const EventReminders& event : events->Reminders()) PlanEvent(event);
}

}  // namespace game
