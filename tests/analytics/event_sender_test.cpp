// What analytics hears, and what becomes of it without a service and with one.
#include "analytics/event_sender.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "analytics/fps_meter.h"
#include "analytics/lumo_analytics.h"
#include "backend/network_helper.h"
#include "board/level.h"
#include "data/player_data.h"
#include "engine/clock.h"
#include "support/board_bench.h"

namespace game {
namespace {

using enum InventoryItemType;

struct EventSenderTest : testing::Test {
  ~EventSenderTest() override { engine::ResetPerRun(); }
  PlayerData Data;
};

constexpr const char* owns =
    R"("inventory":{"HC":7,"number_of_lives":0,"unlimited_lives_min":0,"rocket":0,"bomb":0,"discoball":0,)"
    R"("hammer":0,"boxingglove":0,"anvil":0,"dice":0}})";
constexpr const char* base =
    R"({"aid":"","device_id":"","app_version":"3257","cl_stage":0,"cl_id":0,"online":1)";

TEST_F(EventSenderTest, WhatWaitsAtTheEndIsKeptInItsOrder) {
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
  } expected[] = {
      {"TavoChest", "",
       std::string(base) + R"(,"gifts":{"coin":20,"rocket":0,"bomb":0,"discoball":0,"hammer":1,)" +
           R"("boxingglove":0,"anvil":0,"dice":0},)" + owns},
      {"StarChest", "",
       std::string(base) + R"(,"gifts":{"coin":0,)" + chest + R"(,"life_refill":1},)" + owns},
      {"DailyBonusClaim", "Life",
       std::string(base) + R"(,"gifts":{"coin":0,)" + chest + R"(,"life":2},)" + owns},
      {"Search", "", std::string(base) + "}"},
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

// One event that the service refuses doesn't keep the others back; nor does one that comes while it sends.
TEST_F(EventSenderTest, AServiceGetsEachEventOnce) {
  struct Service : AnalyticsFacade {
    void SendEvent(const std::string& n, std::optional<int>, std::optional<int> v, const std::string&,
                   const std::string&, const std::string&, const std::string&) override {
      if (n == "Bad") throw std::runtime_error("refused");
      Got.push_back(*v);
    }
    std::vector<int> Got;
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
    if (i == 500) std::this_thread::sleep_for(std::chrono::milliseconds(150));
  }
  EventSender::Dispose();
  EXPECT_EQ(service->Got, sent);
  EXPECT_TRUE(EventSender::CachedEvents().empty());
}

TEST_F(EventSenderTest, TheOldestGoWhenTooManyWait) {
  const int most = EventSender::MostEvents;
  for (int i = 0; i < most + 5; ++i) EventSender::SendEventThreaded("Event", {}, i);
  EventSender::Dispose();
  const auto events = EventSender::CachedEvents();
  ASSERT_EQ(int(events.size()), most);
  EXPECT_EQ(events.front().v, 5);
}

TEST(LevelReportTest, TellsHowSmoothlyTheLevelRan) {
  engine::HandClock clock;
  BoardBench bench({.Board = "b b\nr r", .Moves = 3, .Goals = {{"redcubegoal", 2}}});
  auto* meter = bench.Level().Host().Get<FpsMeter>();
  ASSERT_TRUE(meter);
  const auto show = [&](int pictures, double seconds, int steps = 1) {
    for (int i = 0; i < pictures; ++i) {
      bench.Step(steps);
      clock.Advance(seconds);
      meter->NotePicture();
      meter->NotePicture();  // by a second camera
    }
  };
  show(61, 1 / 60.0);
  show(30, 1 / 30.0, 2);
  show(1, 30, 1000);  // hidden meanwhile
  EXPECT_EQ(meter->Slowest(), 30);
  EXPECT_EQ(meter->Average(), 45);
  EXPECT_EQ(meter->Quickest(), 60);
  EXPECT_EQ(meter->SlowPictures(), 30);

  const std::string play = bench.Level().GameId;
  bench.Tap(0, 0);
  bench.Step(60 * 20);
  EventSender::Dispose();
  const auto events = EventSender::CachedEvents();
  const auto end = std::ranges::find(events, "_custom", &EventSender::CachedEvent::n);
  ASSERT_NE(end, events.end());
  const engine::Value told = engine::Value::Parse(end->data);
  EXPECT_EQ(told["gameplay_id"].AsString(), play);
  EXPECT_EQ(told["min_fps"].AsString(), "30");
  EXPECT_EQ(told["under_50_fps"].AsNumber(), 30);
  EXPECT_EQ(events.front().n, "LevelStart");
  engine::ResetPerRun();
}

}  // namespace
}  // namespace game
