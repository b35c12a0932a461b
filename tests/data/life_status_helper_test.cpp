#include "data/life_status_helper.h"

#include <gtest/gtest.h>

#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/player_data.h"
#include "data/tessary_date_time.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/per_run.h"

namespace game {
namespace {

constexpr int Hour = 3600;     // all times are in seconds
constexpr int PerLife = 1800;  // wait for the next life
constexpr int MaxLives = 5;

struct Lives : testing::Test {
  engine::MemoryFiles Files;
  engine::FakeClock Clock;
  PlayerData Data;
  LifeStatusHelper& Helper = Data.Lives;

  ~Lives() override { engine::ResetPerRun(); }

  // Sets the number of lives, and when the wait for the next life began.
  void Set(int lives, int secondsAgo) {
    Data.Inventory.SetItemAmount(InventoryItemType::Life, lives, true, false);
    Data.SimpleProperties.UpdateOrCreateValueByKey(KeyLifeTimer,
                                                   "0 " + std::to_string(Clock.UtcSeconds() - secondsAgo));
    Helper.ReInit();
  }
  int Unlimited() const { return Data.Inventory.GetItemAmount(InventoryItemType::UnlimitedLife); }
};

TEST_F(Lives, AreRegainedOneByOne) {
  const struct {
    int Lives, SecondsAgo;
    LifeData Now;
  } cases[] = {{3, 2 * PerLife + 400, {MaxLives, PerLife}},
               {1, 2 * PerLife + 400, {1 + 2, PerLife - 400}},
               {4, 100, {4, PerLife - 100}},
               {MaxLives, 100000, {MaxLives, PerLife}},
               {0, 0, {0, PerLife}}};
  for (const auto& test : cases) {
    Set(test.Lives, test.SecondsAgo);
    EXPECT_EQ(Helper.CurrentLifeData(), test.Now) << test.Lives << " lives, " << test.SecondsAgo << " s ago";
    EXPECT_EQ(Helper.GetNumberOfLives(), test.Now.LivesCount);
  }
  Set(1, 2 * PerLife + 400);
  Helper.CurrentLifeData();
  Helper.ReInit();
  Clock.Advance(300);
  EXPECT_EQ(Helper.CurrentLifeData(), (LifeData{1 + 2, PerLife - 400 - 300}))
      << "progress towards the next life must be kept";
}

TEST(LifeDataTest, IsPackedIntoOneNumber) {
  EXPECT_EQ(PackLifeData({.LivesCount = 3, .TimeLeft = 1000}), (int64_t{3} << 32) + 1000);
}

TEST_F(Lives, AreSpentOnLevels) {
  Set(2, 600);
  EXPECT_TRUE(Helper.UseLife());
  EXPECT_EQ(Helper.CurrentLifeData(), (LifeData{1, PerLife - 600}));
  EXPECT_TRUE(Helper.UseLife());
  EXPECT_FALSE(Helper.UseLife());
  Set(MaxLives, 600);
  EXPECT_TRUE(Helper.UseLife());
  EXPECT_EQ(Helper.CurrentLifeData(), (LifeData{MaxLives - 1, PerLife}))
      << "the wait must start when the first life is spent";
  Helper.IncreaseLife(false);
  Helper.IncreaseLife(false);
  EXPECT_EQ(Helper.GetNumberOfLives(), MaxLives);
}

// After the clock was set back, the time until the next life is unknown (0) for the first four calls, because
// the server's time may still arrive. Then the wait continues where it was when the player last left the
// game.
TEST_F(Lives, AreRegainedAgainAfterTheClockWasSetBack) {
  Set(2, 500);
  Helper.SaveBeforeFocus();
  Clock.SetUtcSeconds(Clock.UtcSeconds() - 560);
  Helper.SaveBeforeFocus();  // the first call; must not replace the 500 seconds
  int calls = 1;
  while (calls < 20 && Helper.CurrentLifeData() == LifeData{2, 0}) ++calls;
  EXPECT_EQ(calls, 4);
  EXPECT_EQ(Helper.CurrentLifeData(), (LifeData{2, PerLife - 500}));
}

TEST_F(Lives, AccumulateUnlimitedTime) {
  constexpr int tolerance = 2;  // so that the time never ends before the date that the player sees
  Set(1, 0);
  Helper.AddUnlimitedLife(2);
  EXPECT_EQ(Unlimited(), 2 * Hour + tolerance);
  EXPECT_EQ(Helper.GetUnlimitedLifeTime(), 2 * Hour);
  EXPECT_TRUE(Helper.UseLife());
  EXPECT_EQ(Helper.GetNumberOfLives(), MaxLives);

  Clock.Advance(1.5 * Hour);
  Helper.AddUnlimitedLife(1);
  EXPECT_EQ(Helper.GetUnlimitedLifeTime(), 1.5 * Hour);
  EXPECT_EQ(Unlimited(), 3 * Hour + tolerance);

  Clock.Advance(100000);
  EXPECT_EQ(Helper.GetUnlimitedLifeTime(), 0);
  Helper.AddUnlimitedLife(1);
  EXPECT_EQ(Helper.GetUnlimitedLifeTime(), Hour) << "expired time must not be extended";
}

TEST_F(Lives, AreNotUnlimitedForLongerWhenTheClockIsSetBack) {
  Helper.AddUnlimitedLife(1);
  Clock.SetUtcSeconds(Clock.UtcSeconds() - 1000);
  Clock.Advance(Hour + 100);
  EXPECT_EQ(Helper.GetUnlimitedLifeTime(), 0);
}

TEST_F(Lives, StayUnlimitedWhenTheClockIsCorrected) {
  TessaryDateTime::UpdateTime(DateTimeExtensions::Now());
  Helper.AddUnlimitedLife(2);
  Clock.SetUtcSeconds(Clock.UtcSeconds() + 4 * 24 * Hour);
  EXPECT_EQ(Helper.GetUnlimitedLifeTime(), 2 * Hour);
}

TEST_F(Lives, AreAdoptedFromTheServer) {
  Helper.UpdateLifeAndTimeFromBackend(2, "0 " + std::to_string(Clock.UtcSeconds() - PerLife - 200));
  EXPECT_EQ(Helper.CurrentLifeData(), (LifeData{2 + 1, PerLife - 200}));
  Helper.UpdateLifeAndTimeFromBackend(2, "yesterday");
  EXPECT_EQ(Helper.GetNumberOfLives(), MaxLives) << "an invalid time must refill the lives";

  Helper.UpdateUnlimitedLifeFromBackend(60, true);
  EXPECT_EQ(Helper.GetUnlimitedLifeTime(), 60);
  Helper.UpdateUnlimitedLifeFromBackend(0, true);
  EXPECT_EQ(Helper.GetUnlimitedLifeTime(), 0);
  EXPECT_FALSE(Data.SimpleProperties.KeyExists(KeyUnlimited));
}

TEST_F(Lives, AreManagedByTheRewardServerInCashMode) {
  Helper.AddUnlimitedLife(1);
  Helper.SetDefaultData(8, 600);
  Helper.SetDefaultData(0, -5);  // invalid values, which must be ignored
  EXPECT_EQ(Helper.GetNumberOfLives(), 8);
  EXPECT_TRUE(Helper.UseLife());
  Helper.IncreaseLife(true);
  Helper.Refill();
  EXPECT_EQ(Helper.GetNumberOfLives(), 7);
  EXPECT_EQ(Helper.GetUnlimitedLifeTime(), 0);
  EXPECT_GT(Helper.OwnedUnlimitedLifeTime(), 0) << "the time must be kept for when cash mode ends";
  for (const LifeData& data : {LifeData{7, 60}, {8, 600}, {7, 600}}) {
    Clock.Advance(100);
    Helper.UpdateFromRewardServer(data);
    EXPECT_EQ(Helper.CurrentLifeData(), data);
  }
}

}  // namespace
}  // namespace game
