#include "events/notifications.h"

#include <gtest/gtest.h>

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
#include "support/expect_failures.h"

namespace game {
namespace {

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

  // Schedules the notifications as if the game went to the background at this time on 2020-01-01. The
  // device's clock is two hours ahead of UTC.
  std::map<int, LocalNotification>& ScheduleNotificationsAt(int hour, int minute) {
    clock.SetLocalOffset(7200);
    clock.SetUtcSeconds(1577836800 + hour * 3600 + minute * 60 - 7200);
    loop.Step();
    Notifications::Prepare();
    return device.Scheduled;
  }
  NotificationsTest() {
    data.Inventory.SetInitialValues();
    SetAddress("GameServer", "https://game.example/");
  }
  int DelaySeconds(int id) const {
    const auto found = device.Scheduled.find(id);
    return found == device.Scheduled.end() ? 0 : found->second.DelaySeconds;
  }
};

TEST_F(NotificationsTest, NeverAppearAtNight) {
  EXPECT_FALSE(ScheduleNotificationsAt(2, 30).contains(13)) << "new players get no daily bonus";
  data.Levels.SetLevelNo(26);
  ScheduleNotificationsAt(2, 30);
  EXPECT_EQ(DelaySeconds(2), 86400 + 8 * 3600);
  EXPECT_EQ(DelaySeconds(9), 28 * 86400 + 8 * 3600);
  EXPECT_EQ(DelaySeconds(13), 40 * 3600 + 25 * 60) << "the next daily bonus is tomorrow's";
  EXPECT_FALSE(device.Scheduled[2].Message.empty());
  ScheduleNotificationsAt(18, 52);
  EXPECT_EQ(DelaySeconds(2), 0);
  EXPECT_EQ(DelaySeconds(3), 2 * 86400);
  EXPECT_EQ(DelaySeconds(13), 86400 + 180);
  SetAddress("GameServer", "");
  EXPECT_FALSE(ScheduleNotificationsAt(12, 0).contains(13))
      << "without a game server, there is no daily bonus";
  FocusListener::Init();
  EXPECT_TRUE(device.Scheduled.empty()) << "starting the game must cancel all notifications";
  engine::Preferences::Current().SetInt("NotificationsFlag", 0);
  EXPECT_TRUE(ScheduleNotificationsAt(12, 0).empty());
}

TEST_F(NotificationsTest, NeverAppearInTheNightWhenSummerTimeEnds) {
  static constexpr int64_t end = 1603587600, hour = 3600, day = 24 * hour;
  struct Autumn : engine::FakeClock {
    int64_t LocalOffset(int64_t utc) const override { return utc < end ? 2 * hour : hour; }
  } autumn;
  autumn.SetUtcSeconds(end - day - 5 * hour / 2);  // half past midnight, the night before
  loop.Step();
  Notifications::Prepare();
  EXPECT_EQ(DelaySeconds(2), day + 11 * hour);
}

TEST_F(NotificationsTest, AppearWhenLivesAreRegained) {
  ScheduleNotificationsAt(12, 0);
  EXPECT_EQ(DelaySeconds(1) + DelaySeconds(0), 0) << "no lives are missing";
  for (int i = 0; i < 2; ++i) data.Lives.UseLife();
  clock.Advance(1700);
  loop.Step();
  Notifications::Prepare();
  EXPECT_EQ(DelaySeconds(1), 100 + 1800 + 10);
  EXPECT_EQ(DelaySeconds(0), 0);
  for (int i = 0; i < 3; ++i) data.Lives.UseLife();
  loop.Step();
  Notifications::Prepare();
  EXPECT_EQ(DelaySeconds(0), 105);
  EXPECT_EQ(DelaySeconds(1), 100 + 4 * 1800 + 10);
}

TEST_F(NotificationsTest, RemindPlayersToAskForLivesInAnyTimeZone) {
  data.Levels.SetLevelNo(25);
  data.SimpleProperties.UpdateOrCreateValueByKey(KeyIsInSocialTeam, "1");
  ScheduleNotificationsAt(12, 0);
  data.FastProperties.UpdateAskLifeAvailableTime(clock.UtcSeconds() + 3600);
  ScheduleNotificationsAt(12, 0);
  EXPECT_EQ(DelaySeconds(7), 3600);
  data.Lives.SetDefaultData(3, 600);
  ScheduleNotificationsAt(12, 0);
  EXPECT_EQ(DelaySeconds(7), 0) << "teams can't give lives in cash mode";
}

// Notifications are also scheduled when the player quits the game, so this code must not throw.
TEST_F(NotificationsTest, AreScheduledEvenIfTheDiskIsFull) {
  support::ExpectFailures();
  data.Levels.SetLevelNo(25);
  data.Inventory.AddItemAmount(InventoryItemType::Stars, 20, false);
  data.Database.ExecuteQuery("pragma query_only = 1");
  EXPECT_NO_THROW(ScheduleNotificationsAt(12, 0));
  EXPECT_EQ(DelaySeconds(11) + DelaySeconds(12), 60);
  EXPECT_GT(DelaySeconds(13), 0);
  data.Database.ExecuteQuery("pragma query_only = 0");
}

TEST_F(NotificationsTest, AppearBeforeAndAfterTheEndOfAnEvent) {
  GeneralEventManager events;
  data.User.UserId = 7;
  data.SimpleProperties.UpdateOrCreateValueByKey("StarTournament7", "12:2:903:4");
  const auto putAwayBeforeTheEnd = [&](int seconds) {
    ScheduleNotificationsAt(12, 0);
    EventEntity event{{12}, GeneralEventManager::STAR_TOURNAMENT, clock.UtcSeconds() + seconds};
    events.ProcessData(event);
    ScheduleNotificationsAt(12, 0);
  };
  putAwayBeforeTheEnd(3600);
  EXPECT_EQ(DelaySeconds(15), 5);
  EXPECT_EQ(DelaySeconds(16), 3605);
  EXPECT_FALSE(device.Scheduled[16].Title.empty());
  putAwayBeforeTheEnd(3595);
  EXPECT_EQ(DelaySeconds(15), 0);
  EXPECT_EQ(DelaySeconds(16), 3600);
  putAwayBeforeTheEnd(0);
  EXPECT_EQ(DelaySeconds(16), 0);
}

TEST_F(NotificationsTest, IncludeOneReminderADay) {
  data.Levels.SetLevelNo(25);
  data.Inventory.AddItemAmount(InventoryItemType::Stars, 20, false);
  data.Chests.UpdateLevelTavoChestId();
  ScheduleNotificationsAt(12, 0);
  EXPECT_EQ(DelaySeconds(12), 60);
  clock.Advance(30);
  loop.Step();
  Notifications::Prepare();
  EXPECT_EQ(DelaySeconds(12), 60) << "the previous reminder hasn't appeared yet";
  clock.Advance(3600);
  loop.Step();
  Notifications::Prepare();
  EXPECT_EQ(DelaySeconds(12), 0);
  clock.Advance(86500);
  loop.Step();
  Notifications::Prepare();
  EXPECT_EQ(DelaySeconds(12), 60);
}

}  // namespace
}  // namespace game
