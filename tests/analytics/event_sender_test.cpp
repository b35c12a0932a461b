// Tests analytics events, with and without a service that receives them.
#include "analytics/event_sender.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <functional>
#include <thread>

#include "analytics/facebook_events.h"
#include "analytics/fps_meter.h"
#include "analytics/level_times.h"
#include "analytics/lumo_analytics.h"
#include "backend/network_helper.h"
#include "board/level.h"
#include "data/inventory_item_type.h"
#include "data/player_data.h"
#include "data/transaction.h"
#include "engine/clock.h"
#include "shell/addresses.h"
#include "shell/constants.h"
#include "social/team.h"
#include "support/board_fixture.h"

namespace game {
namespace {

using enum InventoryItemType;

struct EventSenderTest : testing::Test {
  ~EventSenderTest() override { engine::ResetPerRun(); }
  PlayerData Data;
};

constexpr const char* inventoryJson =
    R"("inventory":{"HC":7,"number_of_lives":0,"unlimited_lives_min":0,"rocket":0,"bomb":0,"discoball":0,)"
    R"("hammer":0,"boxingglove":0,"anvil":0,"dice":0}})";
const std::string baseJson = R"({"aid":"","device_id":"","app_version":")" +
                             std::string(Constants::ClientVersion) + R"(","cl_stage":0,"cl_id":0,"online":1)";

TEST_F(EventSenderTest, KeepsUnsentEventsInOrder) {
  NetworkHelper::Connected = true;
  Data.Inventory.SetItemAmount(Coins, 7, false, false);
  EventSender::SendTavoChestEvent({{Coins, 20}, {Hammer, 1}, {Life, 1}});
  EventSender::SendStarChestEvent({{Life, 3}, {Stars, 5}});
  EventSender::SendDailyBonusEvent(Life, 2);
  EventSender::SendEventThreaded("Search", 1, {}, "7", "crew");
  EventSender::SendEventThreaded("CloudBackup", 1, {}, "7");
  EXPECT_TRUE(EventSender::CachedEvents().empty());
  EventSender::Dispose();

  const std::string chest =
      R"("rocket":0,"bomb":0,"discoball":0,"hammer":0,"boxingglove":0,"anvil":0,"dice":0)";
  const struct {
    const char *Name, *Text3;
    std::string Data;
  } expected[] = {{"TavoChest", "",
                   baseJson + R"(,"gifts":{"coin":20,"rocket":0,"bomb":0,"discoball":0,"hammer":1,)" +
                       R"("boxingglove":0,"anvil":0,"dice":0},)" + inventoryJson},
                  {"StarChest", "",
                   baseJson + R"(,"gifts":{"coin":0,)" + chest + R"(,"life_refill":1},)" + inventoryJson},
                  {"DailyBonusClaim", "Life",
                   baseJson + R"(,"gifts":{"coin":0,)" + chest + R"(,"life":2},)" + inventoryJson},
                  {"Search", "", baseJson + "}"},
                  {"CloudBackup", "", ""}};
  const auto events = EventSender::CachedEvents();
  ASSERT_EQ(events.size(), std::size(expected));
  for (size_t i = 0; i < events.size(); ++i) {
    EXPECT_EQ(events[i].n, expected[i].Name);
    EXPECT_EQ(events[i].st3, expected[i].Text3);
    EXPECT_EQ(events[i].data, expected[i].Data);
    EXPECT_EQ(events[i].l, 1);
  }
}

constexpr int64_t LargeId = 5'000'000'000;  // doesn't fit into 32 bits

Team MakeTeam() {
  Team team;
  team.Id = team.Manager = LargeId;
  team.Count = 2;
  for (const int64_t id : {1, 2}) team.Members[id].MaxLevelReached = 30 * id;
  return team;
}

// Compares each event with the expected values. `Head`: the event's name, level, value and two texts, which
// are its fields n, l, v, st2 and st3. `Members`: text that the event's JSON data must contain. It also shows
// the order of the members, which must not change.
TEST_F(EventSenderTest, AddsTheDataOfEachEvent) {
  Data.User.UserId = LargeId;
  Data.User.FacebookId = "fb";
  Data.Levels.SaveOrUpdateLevel(1, 1000, 3);
  const struct {
    std::function<void()> Send;
    const char *Head, *Members;
  } cases[] = {
      {[] { EventSender::SendSpendingData("Dice", 300, 100, false, "play"); }, "SpendingFail 2 100 Dice/",
       R"("game_session_id":"","hc_before_spending":"300","max_level":"2","if_life_refill":"play","inventory")"},
      {[] {
         EventSender::SendPurchaseAnalyticsData({.Product = {"EUR", "p1", "0.99"},
                                                 .CoinsBefore = 3,
                                                 .Error = "Code\nCode=2 UserInfo UserInfo={}"});
       },
       "PurchaseFail 2 3 0.99/EUR",
       R"("product_id":"p1","error_code":"Code=2 UserInfo UserInfo","hc_before_purchase":"3",)"
       R"("trigger_reason":"","max_level":"2")"},
      {[] { EventSender::SendBuyCoinsDialogOpenEvent(5, "map"); }, "BuyCoinsPopupOpened 2 5 /map",
       R"("game_session_id":"","gameplay_id":"","max_level":"2","if_life_refill":"","inventory")"},
      {[] { EventSender::SendFacebookConnectEvent(4, "8", "settings"); }, "FacebookConnect 2 4 fb/8",
       R"("max_level_after":2,"connect_from":"settings"})"},
      {[] { EventSender::SendFacebookDisconnectEvent(4, "old", "8"); }, "FacebookDisconnect 2 4 old/8",
       R"("max_level_after":2,"connect_from":"","discon_type":"UserDisconnect"})"},
      {[] { EventSender::SendChangeNameEvent("A", "\"B\""); }, "ChangeName 2 - /",
       R"("old_name":"A","new_name":"\"B\""})"},
      {[] { EventSender::SendTeamChestEvent(LargeId, 3, 10, 20, {}); }, "TeamChest 2 0 5000000000/3",
       R"("star_count_goal":20,"star_count_collected":10,"gifts":{"coin":0,)"},
      {[] { EventSender::SendTeamChestEvent(LargeId, 3, 20, 20, Rewards{{Coins, 9}}); },
       "TeamChest 2 1 5000000000/3", R"("star_count_goal":20,"star_count_collected":20,"gifts":{"coin":9,)"},
      {[] { EventSender::SendStClaimEvent(LargeId, 2, Rewards{{Life, 1}}); }, "STClaim 2 2 /5000000000",
       R"("life_refill":1)"},
      {[] { EventSender::SendJoinRequestResponseEvent(true, LargeId, {}); },
       "ClosedTeamRespond 2 1 5000000000/", R"("online":1})"},
      {[] { EventSender::SendTeamJoinEvent(MakeTeam(), "Join", 3); }, "TeamJoin 2 3 5000000000/Join",
       R"("online":1,"team_member_count_after":2,"team_score":90,"weekly_helps":0})"},
      {[] { EventSender::SendTeamLeaveEvent(MakeTeam(), LargeId, true); }, "TeamLeave 2 - 5000000000/Kick",
       R"("weekly_helps":0,"team_leader_id":5000000000})"},
      {[] { EventSender::SendLifeHelpEvent(MakeTeam(), "m1"); }, "LifeHelp 2 - 5000000000/m1",
       R"("team_member_count":2,"weekly_helps":1,"inventory":{"HC":0}})"},
  };
  NetworkHelper::Connected = true;
  for (const auto& test : cases) test.Send();
  EventSender::Dispose();
  const auto events = EventSender::CachedEvents();
  ASSERT_EQ(events.size(), std::size(cases));
  const auto text = [](std::optional<int> number) { return number ? std::to_string(*number) : "-"; };
  for (size_t i = 0; i < events.size(); ++i) {
    const auto& event = events[i];
    EXPECT_EQ(event.n + " " + text(event.l) + " " + text(event.v) + " " + event.st2 + "/" + event.st3,
              cases[i].Head);
    EXPECT_EQ(event.st1, "5000000000");
    EXPECT_THAT(event.data, testing::HasSubstr(cases[i].Members));
  }
}

// An event that the service rejects doesn't block the others. New events can be added while others are being
// sent.
TEST_F(EventSenderTest, SendsEachEventOnce) {
  struct Service : AnalyticsFacade {
    void SendEvent(const std::string& n, std::optional<int>, std::optional<int> v, const std::string&,
                   const std::string&, const std::string&, const std::string&) override {
      if (n == "Bad") throw std::runtime_error("refused");
      Received.push_back(*v);
    }
    std::vector<int> Received;
  };
  const auto service = std::make_shared<Service>();
  LumoAnalytics::Facade = service;
  LumoAnalytics::IsActive = true;
  EventSender::Start();
  EventSender::Start();
  std::vector<int> sent;
  for (int i = 0; i < 1000; ++i) {
    EventSender::SendEventThreaded(i % 10 ? "Good" : "Bad", {}, i);
    if (i % 10) sent.push_back(i);
    // Halfway, the thread that sends the events gets time to start.
    if (i == 500) std::this_thread::sleep_for(std::chrono::milliseconds(150));
  }
  EventSender::Dispose();
  EXPECT_EQ(service->Received, sent);
  EXPECT_TRUE(EventSender::CachedEvents().empty());
}

// A chest or a purchase that couldn't be stored is reported again when the player retries.
TEST_F(EventSenderTest, ReportsOnlyWhatIsStored) {
  std::string reports;
  SetKey("Facebook", "key");
  SendToLibrary = [&](auto, std::string_view event, const auto&) { reports += event; };
  for (const bool isStored : {false, true}) {
    Transaction changes(Data.Database);
    EventSender::SendTavoChestEvent({{Coins, 20}});
    FacebookEvents::SendSpentCredits(5);
    if (isStored) changes.Commit();
  }
  EventSender::Dispose();
  EXPECT_EQ(EventSender::CachedEvents().size(), 1u);
  EXPECT_EQ(reports, "fb_mobile_spent_credits");
}

TEST_F(EventSenderTest, DropsTheOldestEventsWhenTheQueueIsFull) {
  const int maxEvents = EventSender::MaxEvents;
  constexpr int tooMany = 5;
  for (int i = 0; i < maxEvents + tooMany; ++i) EventSender::SendEventThreaded("Event", {}, i);
  EventSender::Dispose();
  const auto events = EventSender::CachedEvents();
  ASSERT_EQ(int(events.size()), maxEvents);
  EXPECT_EQ(events.front().v, tooMany);
}

TEST(LevelReportTest, ContainsTheDateAndDurationOfTheLevel) {
  constexpr int64_t begin = 1797970740;  // 2026-12-22 20:19 UTC
  const LevelTimes minutes(begin, begin + 205), days(begin, begin + 2 * 86400 + 3600);
  EXPECT_EQ(minutes.Time + ", " + minutes.PlayDate + ", " + minutes.PlayHours,
            "00:03:25, Tuesday, 22 December 2026, 20:19");
  EXPECT_EQ(days.Time, "2.01:00:00");
}

TEST(LevelReportTest, ContainsTheFrameRatesOfTheLevel) {
  engine::FakeClock clock;
  BoardFixture bench({.Board = "b b\nr r", .Moves = 3, .Goals = {{"redcubegoal", 2}}});
  auto* meter = bench.Level().Host().Get<FpsMeter>();
  ASSERT_TRUE(meter);
  // Draws this number of frames. Each of them takes `seconds`, in which the game makes this number of steps.
  const auto draw = [&](int frames, double seconds, int steps = 1) {
    for (int i = 0; i < frames; ++i) {
      bench.Step(steps);
      clock.Advance(seconds);
      meter->CountFrame();
      meter->CountFrame();  // drawn again by a second camera
    }
  };
  constexpr int slowFrames = 30;
  draw(61, 1 / 60.0);  // one second at 60 FPS, counted from the end of the first frame
  draw(slowFrames, 1 / 30.0, 2);
  draw(1, 30, 1000);  // the level was hidden in the meantime
  EXPECT_EQ(meter->MinFps(), 30);
  EXPECT_EQ(meter->AverageFps(), (60 + 30) / 2);
  EXPECT_EQ(meter->MaxFps(), 60);
  EXPECT_EQ(meter->SlowFrameCount(), slowFrames);

  const std::string play = bench.Level().GameId;
  bench.Tap(0, 0);      // wins the level
  bench.Step(60 * 20);  // until the celebration has ended and the report is sent
  EventSender::Dispose();
  const auto events = EventSender::CachedEvents();
  const auto levelEnd = std::ranges::find(events, "_custom", &EventSender::CachedEvent::n);
  ASSERT_NE(levelEnd, events.end());
  const engine::Value report = engine::Value::Parse(levelEnd->data);
  EXPECT_EQ(report["gameplay_id"].AsString(), play);
  EXPECT_EQ(report["min_fps"].AsString(), "30");
  EXPECT_EQ(report["under_50_fps"].AsNumber(), slowFrames);
  EXPECT_EQ(events.front().n, "LevelStart");
  engine::ResetPerRun();
}

}  // namespace
}  // namespace game
