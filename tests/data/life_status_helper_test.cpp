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

struct Lives : testing::Test {
  engine::MemoryFiles Files;
  engine::FakeClock Clock;
  PlayerData Data;
  LifeStatusHelper& Helper = Data.Lives;

  ~Lives() override { engine::ResetPerRun(); }

  // Sets the number of lives, and when the last life was spent.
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
  } cases[] = {{3, 4000, {5, 1800}},
               {1, 4000, {3, 1400}},
               {4, 100, {4, 1700}},
               {5, 100000, {5, 1800}},
               {0, 0, {0, 1800}}};
  for (const auto& test : cases) {
    Set(test.Lives, test.SecondsAgo);
    EXPECT_EQ(Helper.CurrentLifeData(), test.Now) << test.Lives << " lives, " << test.SecondsAgo << " s ago";
    EXPECT_EQ(Helper.GetNumberOfLives(), test.Now.LivesCount);
  }
  Set(1, 4000);
  Helper.CurrentLifeData();
  Helper.ReInit();
  Clock.Advance(400);
  EXPECT_EQ(Helper.CurrentLifeData(), (LifeData{3, 1000})) << "progress towards the next life must be kept";
  EXPECT_EQ(PackLifeData({3, 1000}), (int64_t{3} << 32) + 1000);
}

TEST_F(Lives, AreSpentOnLevels) {
  Set(2, 600);
  EXPECT_TRUE(Helper.UseLife());
  EXPECT_EQ(Helper.CurrentLifeData(), (LifeData{1, 1200}));
  EXPECT_TRUE(Helper.UseLife());
  EXPECT_FALSE(Helper.UseLife());
  Set(5, 600);
  EXPECT_TRUE(Helper.UseLife());
  EXPECT_EQ(Helper.CurrentLifeData(), (LifeData{4, 1800}))
      << "the wait must start when the first life is spent";
  Helper.IncreaseLife(false);
  Helper.IncreaseLife(false);
  EXPECT_EQ(Helper.GetNumberOfLives(), 5);
}

TEST_F(Lives, AreRegainedAgainThreeCallsAfterTheClockWasSetBack) {
  Set(2, 500);
  Helper.SaveBeforeFocus();
  Clock.SetUtcSeconds(Clock.UtcSeconds() - 560);
  Helper.SaveBeforeFocus();  // keeps the 500 s stored above; counts as the first of three calls
  for (int i = 0; i < 2; ++i) EXPECT_EQ(Helper.CurrentLifeData(), (LifeData{2, 0}));
  EXPECT_EQ(Helper.CurrentLifeData(), (LifeData{2, 0}));
  EXPECT_EQ(Helper.CurrentLifeData(), (LifeData{2, 1300}));
}

TEST_F(Lives, AccumulateUnlimitedTime) {
  Set(1, 0);
  Helper.AddUnlimitedLife(2);
  EXPECT_EQ(Unlimited(), 7202);
  EXPECT_EQ(Helper.GetUnlimitedLifeTime(), 7200);
  EXPECT_TRUE(Helper.UseLife());
  EXPECT_EQ(Helper.GetNumberOfLives(), 5);

  Clock.Advance(7200 - 1800);
  Helper.AddUnlimitedLife(1);
  EXPECT_EQ(Helper.GetUnlimitedLifeTime(), 5400);
  EXPECT_EQ(Unlimited(), 7202 + 3600);

  Clock.Advance(100000);
  EXPECT_EQ(Helper.GetUnlimitedLifeTime(), 0);
  Helper.AddUnlimitedLife(1);
  EXPECT_EQ(Helper.GetUnlimitedLifeTime(), 3600) << "expired time must not be extended";

  Clock.SetUtcSeconds(Clock.UtcSeconds() - 1000);
  Clock.Advance(3700);
  EXPECT_EQ(Helper.GetUnlimitedLifeTime(), 0) << "setting the clock back must not extend the time";

  Helper.UpdateUnlimitedLifeFromBackend(60, true);
  EXPECT_EQ(Helper.GetUnlimitedLifeTime(), 60);
  Helper.UpdateUnlimitedLifeFromBackend(0, true);
  EXPECT_EQ(Helper.GetUnlimitedLifeTime(), 0);
  EXPECT_FALSE(Data.SimpleProperties.KeyExists(KeyUnlimited));
}

TEST_F(Lives, StayUnlimitedWhenTheClockIsCorrected) {
  TessaryDateTime::UpdateTime(DateTimeExtensions::Now());
  Helper.AddUnlimitedLife(2);
  Clock.SetUtcSeconds(Clock.UtcSeconds() + 4 * 86400);
  EXPECT_EQ(Helper.GetUnlimitedLifeTime(), 7200);
}

TEST_F(Lives, AreAdoptedFromTheServer) {
  Helper.UpdateLifeAndTimeFromBackend(2, "0 " + std::to_string(Clock.UtcSeconds() - 2000));
  EXPECT_EQ(Helper.CurrentLifeData(), (LifeData{3, 1600}));
  Helper.UpdateLifeAndTimeFromBackend(2, "yesterday");
  EXPECT_EQ(Helper.GetNumberOfLives(), 5);
}

TEST_F(Lives, AreManagedByTheRewardServerInCashMode) {
  Helper.AddUnlimitedLife(1);
  Helper.SetDefaultData(8, 600);
  Helper.SetDefaultData(0, -5);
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
