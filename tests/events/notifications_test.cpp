#include "events/notifications.h"

#include <gtest/gtest.h>

#include <ctime>
#include <map>

#include "app/focus_listener.h"
#include "data/inventory_item_type.h"
#include "data/player_data.h"
#include "engine/clock.h"
#include "engine/loop.h"
#include "engine/preferences.h"
#include "events/general_event_manager.h"
#include "shell/addresses.h"
#include "shell/tessary_native_tools.h"
#include "support/event_fixture.h"
#include "support/expect_failures.h"

namespace game {
namespace {

constexpr int Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;

// Ids of the notifications on the device.
enum Id {
  FirstLife = 0,
  AllLives = 1,
  AfterOneDay = 2,  // reminders of the game, by the number of days since the player left it
  AfterTwoDays = 3,
  After28Days = 9,
  LifeRequest = 7,  // the player can ask the team for lives again
  LevelChest = 11,
  StarChest = 12,
  DailyBonus = 13,
  TeamChestEndsSoon = 14,
  StarTournamentEndsSoon = 15,
  StarTournamentIsOver = 16
};

// Records the pending notifications.
struct Device : EditorTessaryNativeTools {
  std::map<int, LocalNotification> Scheduled;
  void CreateLocalNotification(const LocalNotification& notification) override {
    Scheduled[notification.Id] = notification;
  }
  void CancelNotifications() override { Scheduled.clear(); }
};

struct NotificationsTest : testing::Test {
  engine::MemoryFiles files;
  engine::FakeClock clock;
  engine::Loop loop;
  PlayerData data;
  Device device;

  NotificationsTest() {
    data.Inventory.SetInitialValues();
    SetAddress("GameServer", "https://game.example/");
  }
  // Schedules the notifications as if the game went to the background now.
  std::map<int, LocalNotification>& ScheduleNotifications() {
    loop.Step();  // the game schedules them once per frame at most
    Notifications::Prepare();
    return device.Scheduled;
  }
  // Does the same at this local time on 1 January 2020. The device's clock is two hours ahead of UTC.
  std::map<int, LocalNotification>& ScheduleNotificationsAt(int hour, int minute) {
    clock.SetLocalOffset(2 * Hour);
    clock.SetUtcSeconds(1577836800 + hour * Hour + minute * Minute - 2 * Hour);
    return ScheduleNotifications();
  }
  // Returns the time until a notification appears, or 0 if it isn't scheduled.
  int DelaySeconds(Id id) const {
    const auto found = device.Scheduled.find(id);
    return found == device.Scheduled.end() ? 0 : found->second.DelaySeconds;
  }
  // Returns the local time at which a notification appears, or an empty string if it isn't scheduled.
  std::string TimeOf(Id id) const {
    if (DelaySeconds(id) == 0) return "";
    const std::time_t utc = clock.UtcSeconds() + DelaySeconds(id);
    const std::time_t local = utc + clock.LocalOffset(utc);
    char text[] = "Jan 01 00:00:00";
    std::strftime(text, sizeof text, "%b %d %H:%M:%S", std::gmtime(&local));
    return text;
  }
};

TEST_F(NotificationsTest, NeverAppearAtNight) {
  EXPECT_FALSE(ScheduleNotificationsAt(2, 30).contains(DailyBonus)) << "new players get no daily bonus";
  data.Levels.SetLevelNo(26);
  ScheduleNotificationsAt(2, 30);
  EXPECT_EQ(TimeOf(AfterOneDay), "Jan 02 10:30:00");
  EXPECT_EQ(TimeOf(After28Days), "Jan 29 10:30:00");
  EXPECT_EQ(TimeOf(DailyBonus), "Jan 02 18:55:00") << "the next daily bonus is tomorrow's";
  EXPECT_FALSE(device.Scheduled[AfterOneDay].Message.empty());
  ScheduleNotificationsAt(18, 52);
  EXPECT_EQ(TimeOf(AfterOneDay), "") << "it would appear together with the daily bonus";
  EXPECT_EQ(TimeOf(AfterTwoDays), "Jan 03 18:52:00");
  EXPECT_EQ(TimeOf(DailyBonus), "Jan 02 18:55:00");
}

TEST_F(NotificationsTest, OnlyAppearIfThePlayerWantsThemAndIsAway) {
  data.Levels.SetLevelNo(26);
  EXPECT_TRUE(ScheduleNotificationsAt(12, 0).contains(DailyBonus));
  SetAddress("GameServer", "");
  EXPECT_FALSE(ScheduleNotificationsAt(12, 0).contains(DailyBonus))
      << "without a game server, there is no daily bonus";
  FocusListener::Init();
  EXPECT_TRUE(device.Scheduled.empty()) << "starting the game must cancel all notifications";
  engine::Preferences::Current().SetInt("NotificationsFlag", 0);
  EXPECT_TRUE(ScheduleNotificationsAt(12, 0).empty());
}

TEST_F(NotificationsTest, NeverAppearInTheNightWhenSummerTimeEnds) {
  static constexpr int64_t end = 1603587600;  // 25 October 2020, 03:00 in Berlin
  struct Autumn : engine::FakeClock {
    int64_t LocalOffset(int64_t utc) const override { return utc < end ? 2 * Hour : Hour; }
  } autumn;
  autumn.SetUtcSeconds(end - Day - 5 * Hour / 2);  // half past midnight, the night before
  ScheduleNotifications();
  EXPECT_EQ(DelaySeconds(AfterOneDay), Day + 11 * Hour) << "half past ten in winter time";
}

TEST_F(NotificationsTest, AppearWhenLivesAreRegained) {
  constexpr int secondsPerLife = 1800, untilFirst = 100;
  ScheduleNotificationsAt(12, 0);
  EXPECT_EQ(DelaySeconds(AllLives) + DelaySeconds(FirstLife), 0) << "no lives are missing";
  for (int i = 0; i < 2; ++i) data.Lives.UseLife();
  clock.Advance(secondsPerLife - untilFirst);
  ScheduleNotifications();
  // The notifications appear a few seconds after the lives.
  EXPECT_EQ(DelaySeconds(AllLives), untilFirst + secondsPerLife + 10);
  EXPECT_EQ(DelaySeconds(FirstLife), 0) << "the player still has lives";
  for (int i = 0; i < 3; ++i) data.Lives.UseLife();
  ScheduleNotifications();
  EXPECT_EQ(DelaySeconds(FirstLife), untilFirst + 5);
  EXPECT_EQ(DelaySeconds(AllLives), untilFirst + 4 * secondsPerLife + 10);
}

TEST_F(NotificationsTest, RemindPlayersToAskForLivesInAnyTimeZone) {
  data.Levels.SetLevelNo(25);
  data.SimpleProperties.UpdateOrCreateValueByKey(KeyIsInSocialTeam, "1");
  ScheduleNotificationsAt(12, 0);
  data.FastProperties.UpdateAskLifeAvailableTime(clock.UtcSeconds() + Hour);
  ScheduleNotificationsAt(12, 0);
  EXPECT_EQ(DelaySeconds(LifeRequest), Hour);
  data.Lives.SetDefaultData(3, 600);  // as in cash mode
  ScheduleNotificationsAt(12, 0);
  EXPECT_EQ(DelaySeconds(LifeRequest), 0) << "teams can't give lives in cash mode";
}

// Notifications are also scheduled when the player quits the game, so this code must not throw.
TEST_F(NotificationsTest, AreScheduledEvenIfTheDiskIsFull) {
  ::support::ExpectFailures();
  data.Levels.SetLevelNo(25);
  data.Inventory.AddItemAmount(InventoryItemType::Stars, 20, false);
  data.Database.ExecuteQuery("pragma query_only = 1");
  EXPECT_NO_THROW(ScheduleNotificationsAt(12, 0));
  EXPECT_EQ(DelaySeconds(LevelChest) + DelaySeconds(StarChest), Minute) << "one of the two chests";
  EXPECT_GT(DelaySeconds(DailyBonus), 0);
  data.Database.ExecuteQuery("pragma query_only = 0");
}

TEST_F(NotificationsTest, AppearBeforeAndAfterTheEndOfAnEvent) {
  GeneralEventManager events;
  data.User.UserId = 7;
  data.SimpleProperties.UpdateOrCreateValueByKey(
      "StarTournament7",
      support::StarTournamentState({.Status = TournamentEventManager::StatusJoined, .GroupId = 903}));
  const auto putAwayBeforeTheEnd = [&](int seconds) {
    ScheduleNotificationsAt(12, 0);
    EventEntity event{{12}, GeneralEventManager::STAR_TOURNAMENT, clock.UtcSeconds() + seconds};
    events.ProcessData(event);
    ScheduleNotificationsAt(12, 0);
  };
  constexpr int margin = 5;  // rather a little late than too early
  putAwayBeforeTheEnd(Hour);
  EXPECT_EQ(DelaySeconds(StarTournamentEndsSoon), margin);
  EXPECT_EQ(DelaySeconds(StarTournamentIsOver), Hour + margin);
  EXPECT_FALSE(device.Scheduled[StarTournamentIsOver].Title.empty());
  putAwayBeforeTheEnd(Hour - margin);
  EXPECT_EQ(DelaySeconds(StarTournamentEndsSoon), 0);
  EXPECT_EQ(DelaySeconds(StarTournamentIsOver), Hour);
  putAwayBeforeTheEnd(0);
  EXPECT_EQ(DelaySeconds(StarTournamentIsOver), 0);
}

TEST_F(NotificationsTest, DontMentionATeamChestThatThePlayerCantSeeYet) {
  GeneralEventManager events;
  data.User.UserId = 7;
  data.FastProperties.SetIsInSocialTeam(true);
  ScheduleNotificationsAt(12, 0);
  events.ProcessData({{12}, GeneralEventManager::TEAM_CHEST, clock.UtcSeconds() + 2 * Hour});
  for (const int levelsWon : {21, 22}) {
    data.Levels.SetLevelNo(levelsWon);
    EXPECT_EQ(ScheduleNotifications().contains(TeamChestEndsSoon), levelsWon == 22);
  }
}

TEST_F(NotificationsTest, IncludeOneReminderADay) {
  data.Levels.SetLevelNo(25);
  data.Inventory.AddItemAmount(InventoryItemType::Stars, 20, false);  // a full star chest
  data.Chests.UpdateLevelTavoChestId();
  ScheduleNotificationsAt(12, 0);
  EXPECT_EQ(DelaySeconds(StarChest), Minute);
  clock.Advance(Minute / 2);
  ScheduleNotifications();
  EXPECT_EQ(DelaySeconds(StarChest), Minute) << "the previous reminder hasn't appeared yet";
  clock.Advance(Hour);
  ScheduleNotifications();
  EXPECT_EQ(DelaySeconds(StarChest), 0);
  clock.Advance(Day);
  ScheduleNotifications();
  EXPECT_EQ(DelaySeconds(StarChest), Minute);
}

}  // namespace
}  // namespace game
