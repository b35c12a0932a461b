#include "events/notifications.h"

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
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/guard.h"
#include "engine/loop.h"
#include "engine/preferences.h"
#include "engine/random.h"
#include "engine/texts.h"
#include "events/general_event_manager.h"
#include "league/champions_league_helper.h"
#include "shell/log_manager.h"
#include "shell/tessary_native_tools.h"

namespace game {
namespace {

constexpr int Minute = 60, Hour = 3600, Day = 86400;
constexpr int DailyBonusTime = 18 * Hour + 55 * Minute;  // local time
constexpr int ReminderLevel = 20;  // level to win before notifications about chests and life requests appear
constexpr int EventMargin = 5;  // seconds; reminders of an event appear a little late rather than too early

// How to treat a notification that would appear at night.
enum class NightPolicy { Dropped, Moved, Allowed };

int64_t LocalSeconds(int64_t delay = 0) {
  const int64_t utc = engine::Clock::Current().UtcSeconds() + delay;
  return utc + engine::Clock::Current().LocalOffset(utc);
}

int LocalHourAfter(int64_t delay) { return int(LocalSeconds(delay) % Day / Hour); }

// Schedules a notification, which replaces the one with the same id. Returns false if it was dropped.
bool ScheduleNotification(int id, int64_t delay, NightPolicy night, std::string_view message,
                          std::string_view title = {}) {
  if (LocalHourAfter(delay) < 10 && night == NightPolicy::Dropped) return false;
  while (LocalHourAfter(delay) < 10 && night == NightPolicy::Moved) delay += Hour;
  LogManager::Debug(LogTags::Notification, "{0} set. Delay: {1}", message, delay);
  TessaryNativeTools::Instance()->CreateLocalNotification(
      {id, int(delay), engine::Term(message), title.empty() ? "" : engine::Term(title)});
  return true;
}

void ScheduleComebackReminders() {
  const int64_t minute = LocalSeconds() % Day / Minute;
  // Leaves out the first reminder if it would appear together with tomorrow's daily bonus.
  if (minute < 18 * 60 + 50 || minute > 18 * 60 + 59)
    ScheduleNotification(2, 1 * Day, NightPolicy::Moved, "NotifDay1");
  ScheduleNotification(3, 2 * Day, NightPolicy::Moved, "NotifDay2");
  ScheduleNotification(4, 3 * Day, NightPolicy::Moved, "NotifDay3");
  ScheduleNotification(5, 7 * Day, NightPolicy::Moved, "NotifDay7");
  ScheduleNotification(8, 14 * Day, NightPolicy::Moved, "NotifDay7");
  ScheduleNotification(9, 28 * Day, NightPolicy::Moved, "NotifDay7");
}

// Reminds players when they have two hours of unlimited lives left.
void ScheduleUnlimitedLivesNotification(int secondsLeft) {
  const int delay = secondsLeft - 2 * Hour;
  if (delay >= 6) ScheduleNotification(10, delay, NightPolicy::Dropped, "NotifUnlimitedLives");
}

void ScheduleLifeNotifications() {
  LifeStatusHelper& lives = *LifeStatusHelper::Instance();
  const int unlimitedSeconds = lives.GetUnlimitedLifeTime();
  if (unlimitedSeconds > 0) return ScheduleUnlimitedLivesNotification(unlimitedSeconds);
  const LifeData now = lives.CurrentLifeData();
  const int missing = lives.MaximumLifes() - now.LivesCount;
  if (missing <= 0) return;
  const int64_t untilFirst = now.TimeLeft;
  const int64_t untilAll = untilFirst + int64_t(missing - 1) * lives.CurrentFillDuration();
  ScheduleNotification(1, untilAll + 10, NightPolicy::Dropped, "NotifAllLives");
  if (now.LivesCount <= 0) ScheduleNotification(0, untilFirst + 5, NightPolicy::Dropped, "NotifFirstLife");
}

void ScheduleLifeRequestNotification() {
  if (LifeStatusHelper::Instance()->IsManagedByRewardServer()) return;  // teams can't give lives in cash mode
  const FastPropertiesHelper& properties = *FastPropertiesHelper::Instance();
  const int64_t left = properties.GetAskLifeAvailableTime() - engine::Clock::Current().UtcSeconds();
  const bool mayAsk = InboxDAO::Instance()->GetCount() < InboxDAO::INBOX_LIVES_SOFT_LIMIT;
  if (properties.IsInSocialTeam() && mayAsk && left >= 1)
    ScheduleNotification(7, left, NightPolicy::Dropped, "NotifAskLife");
}

// Reminder of something that is waiting for the player, such as a full chest. Only one reminder is scheduled
// at a time, and each at most once a day.
struct Reminder {
  StoredKey Key;
  int Id;
  NightPolicy AtNight;
  std::string_view Message;
  bool (*IsDue)();
};

constexpr Reminder inboxReminder{KeyNextInboxNotification, 10, NightPolicy::Dropped, "NotifInboxLife", [] {
                                   LifeStatusHelper& lives = *LifeStatusHelper::Instance();
                                   return !lives.IsManagedByRewardServer() &&
                                          lives.CurrentLifeData().LivesCount <= 0 &&
                                          InboxDAO::Instance()->GetCount() > 0;
                                 }};
constexpr Reminder starChestReminder{
    KeyNextStarNotification, 12, NightPolicy::Moved, "NotifStarChest", [] {
      return InventoryHelper::Instance()->GetItemAmount(InventoryItemType::Stars) >=
             ChestHelper::StarChestCollectCount;
    }};
constexpr Reminder tavoChestReminder{
    KeyNextTavoNotification, 11, NightPolicy::Moved, "NotifTavoChest",
    [] { return ChestHelper::Instance()->UserHasTavoChest() && !ChampionsLeagueHelper::ShouldShowRank(); }};

// Schedules a reminder to appear in a minute. If it would appear at night, it is moved to the morning or
// dropped (Reminder::AtNight). Returns false if nothing was scheduled: the reminder isn't due, it was
// dropped, or it was last scheduled between a minute and a day ago. If it was scheduled less than a minute
// ago, it hasn't appeared yet, so it can be scheduled again.
bool ScheduleReminder(const Reminder& reminder) {
  SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
  const int64_t now = engine::Clock::Current().UtcSeconds();
  // The stored time is a day after the reminder was to appear.
  const auto canRepeatAt = NumberOrZero<int64_t>(properties.FindValueByKey(reminder.Key));
  const bool hasAppearedToday = now <= canRepeatAt && now >= canRepeatAt - Day;
  if (hasAppearedToday || !reminder.IsDue()) return false;
  if (!ScheduleNotification(reminder.Id, Minute, reminder.AtNight, reminder.Message)) return false;
  engine::RunGuarded("Notifications", [&] {  // if the disk is full, the reminder may be repeated
    properties.UpdateOrCreateValueByKey(reminder.Key, engine::ToText(now + Minute + Day));
  });
  return true;
}

void ScheduleOneReminder() {
  const bool inboxFirst = engine::Random::Visuals().Value() < 0.5f;
  const Reminder* order[] = {&inboxReminder, &starChestReminder, &tavoChestReminder};
  if (!inboxFirst) std::swap(order[0], order[2]);
  for (const Reminder* reminder : order)
    if (ScheduleReminder(*reminder)) return;
}

// Schedules the notification about the next daily bonus. Without a game server, there is no bonus.
void ScheduleDailyBonusNotification() {
  if (!BackendCaller::HasServer() ||
      LevelHelper::Instance()->GetHighestLevelUserWon() < DailyBonusHelper::MinLevel)
    return;
  const int64_t timeOfDay = LocalSeconds() % Day / Minute * Minute;  // rounded down to a whole minute
  int64_t delay = DailyBonusTime - timeOfDay;
  const bool canBeToday = delay >= 1 && DailyBonusHelper::Instance()->IsDailyBonusAvailable();
  if (!canBeToday) delay += Day;
  ScheduleNotification(13, delay, NightPolicy::Allowed, "NotifDailyBonus", "NotifDailyBonusTitle");
}

// Schedules the notifications for an event, unless it is over. Notifications about its last hours can't wait
// until the morning, so they are dropped if they would appear at night.
void ScheduleEventNotifications(const EventReminders& event) {
  if (event.SecondsLeft <= 0) return;
  for (const EventReminder& reminder : event.Messages) {
    const int64_t delay = event.SecondsLeft + EventMargin - reminder.SecondsBeforeEnd;
    if (delay <= 0) continue;
    const bool canWait = reminder.SecondsBeforeEnd == 0 || reminder.SecondsBeforeEnd >= Day;
    ScheduleNotification(reminder.Id, delay, canWait ? NightPolicy::Moved : NightPolicy::Dropped,
                         reminder.Message, std::string(reminder.Message) + "Title");
  }
}

constexpr EventReminder leagueReminders[] = {{17, 2 * Day, "NotifChampionsLeague2D"},
                                             {18, 0, "NotifChampionsLeagueEnd"}};

engine::PerRun<uint64_t> lastScheduledFrame;

}  // namespace

void Notifications::Prepare() {
  const uint64_t frame = engine::Loop::Instance()->FrameNumber();
  if (frame == lastScheduledFrame) return;
  lastScheduledFrame = frame;
  TessaryNativeTools::Instance()->CancelNotifications();
  if (engine::Preferences::Current().GetInt(PreferenceKeys::NOTIFICATIONS_FLAG, 1) == 0) return;
  ScheduleComebackReminders();
  ScheduleLifeNotifications();
  if (LevelHelper::Instance()->GetHighestLevelUserWon() >= ReminderLevel) {
    ScheduleLifeRequestNotification();
    ScheduleOneReminder();
  }
  ScheduleDailyBonusNotification();
  if (const auto* events = GeneralEventManager::Instance())
    for (const EventReminders& event : events->Reminders()) ScheduleEventNotifications(event);
  if (ChampionsLeagueHelper::IsInChampionsLeague())
    ScheduleEventNotifications({ChampionsLeagueHelper::Duration(), leagueReminders});
}

}  // namespace game
