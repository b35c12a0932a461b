#include <gtest/gtest.h>

#include "data/database_manager.h"
#include "data/simple_db_property_dao.h"
#include "data/tessary_date_time.h"
#include "engine/clock.h"
#include "engine/loop.h"
#include "map/timer_helper.h"
#include "shell/slow_check_time.h"
#include "support/expect_failures.h"

namespace game {
namespace {
using namespace std::chrono_literals;

TimePoint At(int64_t seconds) { return TimePoint(std::chrono::seconds(seconds)); }

TEST(DoubleDate, ReadsWhatItWrites) {
  engine::FakeClock clock(1000);
  const struct {
    const char* Text;
    TimePoint Online, Offline;
    const char* Back;
  } cases[] = {
      {"90061 86400", At(90061), At(86400), "90061 86400"},
      {"0 86400", UnsetTime, At(86400), "0 86400"},
      {"-5 x", UnsetTime, At(0), "0 0"},
      {"", UnsetTime, At(0), "0 0"},
      {"7", At(7), At(0), "7 0"},
      {"9223372036854775807 1", At(1000), At(1), "1000 1"},  // no such time: replaced by the current one
  };
  for (const auto& [text, online, offline, back] : cases) {
    const DoubleDate date{std::string(text)};
    EXPECT_EQ(date.OnlineDate, online) << text;
    EXPECT_EQ(date.OfflineDate, offline) << text;
    EXPECT_EQ(date.AsString(), back);
  }
  EXPECT_TRUE(DoubleDate(std::nullopt).IsNotSet());
  EXPECT_EQ(DoubleDate(At(1) + 500ms).AsString(), "0 2") << "half seconds are rounded to the even second";
}

// A date counts as smaller until it is two minutes later than the other one, or 30 seconds if there is no
// online date to compare with.
TEST(DoubleDate, ComparesWithATolerance) {
  const DoubleDate both(At(1000), At(5000)), offline(At(1000));
  DoubleDate later = both;
  later.AddTime(2min - 1s);
  EXPECT_TRUE(later.SmallerThan(both));
  later.AddTime(1s);
  EXPECT_FALSE(later.SmallerThan(both));
  later = offline;
  later.AddTime(30s);
  EXPECT_FALSE(later.IsOnlineDateSet());
  EXPECT_FALSE(later.SmallerThan(both)) << "an online date is missing, so the offline dates count";
  EXPECT_TRUE(offline.SmallerThan(both));
  EXPECT_EQ(both - offline, 0s);
  EXPECT_EQ(both.Diff(), 4000.0f);
}

TEST(TessaryDateTime, ContinuesFromTheLastServerTime) {
  engine::FakeClock clock(2000);
  DatabaseManager database(":memory:");
  SimpleDbPropertyDao properties;
  EXPECT_FALSE(TessaryDateTime::Now().IsOnlineDateSet());
  EXPECT_EQ(TessaryDateTime::RecordedServerTime(), 0);
  constexpr int64_t serverMilliseconds = 9'000'500;
  TessaryDateTime::UpdateServerTimeAndResetEarnedLifeCount(serverMilliseconds, "");
  clock.Advance(10);
  EXPECT_EQ(TessaryDateTime::Now().OnlineDate, At(9000) + 500ms + 10s);
  clock.SetUtcSeconds(0);
  EXPECT_EQ(TessaryDateTime::Now().OnlineDate, At(9000) + 500ms + 10s)
      << "the device's clock must not matter";
  TessaryDateTime::GoOffline();
  EXPECT_FALSE(TessaryDateTime::IsSet());
  EXPECT_EQ(TessaryDateTime::RecordedServerTime(), 9000);
  database.ExecuteQuery("pragma query_only = 1");
  support::ExpectFailures(1);
  TessaryDateTime::UpdateTime(At(9100));
  EXPECT_TRUE(TessaryDateTime::IsSet()) << "a full disk must not affect the server's time";
}

TEST(TessaryDateTime, CountsGameWeeks) {
  constexpr int64_t start = 1451894400;  // 2016-01-04 08:00
  constexpr int64_t minute = 60, hour = 60 * minute, week = 7 * 24 * hour;
  const std::pair<int64_t, int> cases[] = {{-week, -1}, {-hour, 0}, {0, 0}, {week - minute, 0}, {week, 1}};
  for (const auto& [sinceStart, expected] : cases) {
    const engine::FakeClock clock(start + sinceStart);
    EXPECT_EQ(TessaryDateTime::GetServerWeek(), expected) << sinceStart << " s after the start";
  }
}

TEST(DateTimeExtensions, FormatsTimeLeft) {
  for (const auto& [seconds, text] : std::map<int, const char*>{
           {0, "00:00"}, {9, "00:09"}, {65, "01:05"}, {360000, "6000:00"}, {-5, "00:00"}})
    EXPECT_EQ(DateTimeExtensions::FormatTimeLeft(seconds, ":"), text);
}

class Countdown : public engine::Component, public ITimer {
 public:
  int Ticks = 0;
  std::function<void()> OnTick;
  void DecreaseTimeLeft() override {
    ++Ticks;
    if (OnTick) OnTick();
  }
};

TEST(TimerHelper, TicksOnceASecondWhileTimersAreAddedAndRemoved) {
  engine::Loop loop;
  const auto wait = [&](int steps) {  // 60 steps are a second
    for (int i = 0; i < steps; ++i) loop.Step();
  };
  auto& one = engine::Node::Make("one").Add<Countdown>();
  auto& two = engine::Node::Make("two").Add<Countdown>();
  auto& three = engine::Node::Make("three").Add<Countdown>();
  for (Countdown* timer : {&one, &two, &three, &one}) TimerHelper::RegisterTimer(*timer);
  three.OnTick = [&] {
    TimerHelper::DeregisterTimer(three);
    TimerHelper::DeregisterTimer(two);
  };
  wait(59);
  EXPECT_EQ(one.Ticks, 0);
  wait(61);
  EXPECT_EQ(one.Ticks, 2);
  EXPECT_EQ(two.Ticks, 0) << "deregistered before its turn";
  EXPECT_EQ(three.Ticks, 1);

  one.Host().Destroy();  // without deregistering
  wait(120);
  TimerHelper::RegisterTimer(two);
  wait(60);
  EXPECT_EQ(two.Ticks, 1) << "the ticker must restart only once";
}

TEST(SlowCheckTime, PassesInEvery20thFrame) {
  EXPECT_FALSE(SlowCheckTime::ShouldPass());
  engine::Loop loop;
  int passes = 0;
  for (int i = 0; i < 40; ++i) {
    loop.Step();
    passes += SlowCheckTime::ShouldPass();
  }
  EXPECT_EQ(passes, 2);
}

}  // namespace
}  // namespace game
