#include "data/inventory_helper.h"

#include <gtest/gtest.h>

#include <functional>
#include <limits>

#include "data/inventory_item_type.h"
#include "data/player_data.h"
#include "engine/clock.h"
#include "engine/loop.h"
#include "wire/progress_messages.h"

namespace game {
namespace {

constexpr int MaxInt = std::numeric_limits<int>::max();

struct Inventory : testing::Test {
  engine::FakeClock Clock;
  engine::Loop Loop;
  PlayerData Data;
  InventoryHelper& Items = Data.Inventory;

  // Returns the rows of the table, without using the cache.
  DataTable Stored() {
    return Data.Database.ExecuteQuery("select itemId, amount, synced from Inventory order by itemId");
  }
  static DataRow Row(InventoryItemType type, int amount, bool isSynced) {
    return {int(type), amount, int(isSynced)};
  }
};

TEST_F(Inventory, GivesNewPlayersCoinsAndLivesOnce) {
  EXPECT_EQ(Items.GetItemAmount(InventoryItemType::Coins), 0);
  EXPECT_EQ(Stored(), DataTable());
  Items.SetInitialValues();
  EXPECT_EQ(Stored(), (DataTable{Row(InventoryItemType::Coins, Items.DefaultUserCoins, false),
                                 Row(InventoryItemType::Life, Items.DefaultUserLife, false)}));
  EXPECT_TRUE(Items.SpendItemIfPossible(InventoryItemType::Coins, Items.DefaultUserCoins, false));
  Items.SetInitialValues();
  EXPECT_EQ(Items.GetItemAmount(InventoryItemType::Coins), 0);
}

TEST_F(Inventory, RejectsInvalidAmounts) {
  const auto hammer = InventoryItemType::Hammer;
  Items.AddItemAmount(hammer, 3, false);
  Items.MarkInventoriesAsSynced();
  EXPECT_EQ(Items.AddItemAmount(hammer, -1, true), 3);
  EXPECT_EQ(Items.AddItemAmount(hammer, 0, true), 3);
  EXPECT_FALSE(Items.SpendItemIfPossible(hammer, -5, true));
  EXPECT_FALSE(Items.SpendItemIfPossible(hammer, 4, true));
  Items.SetItemAmount(hammer, -2, true, true);
  EXPECT_EQ(Stored(), (DataTable{Row(hammer, 3, true)}));
  EXPECT_EQ(Items.AddItemAmount(hammer, MaxInt, false), MaxInt);
}

struct InventoryRequests : Inventory {
  std::vector<std::function<void()>> Requests;  // each is called to respond

  InventoryRequests() {
    Items.SyncRequested.Subscribe([this](std::function<void()> respond) { Requests.push_back(respond); });
  }
  void AddBomb() { Items.AddItemAmount(InventoryItemType::Bomb, 1, true); }
  // Ends this frame and the next one, in which the game sends the changes.
  void SendChanges() {
    for (int i = 0; i < 2; ++i) Loop.Step();
  }
};

TEST_F(InventoryRequests, ContainAllChangesOfAFrame) {
  for (int i = 0; i < 3; ++i) AddBomb();
  SendChanges();
  EXPECT_EQ(Requests.size(), 1u);

  Requests[0]();
  AddBomb();
  Items.MarkInventoriesAsSynced();
  SendChanges();
  EXPECT_EQ(Requests.size(), 1u) << "there are no changes to send";
}

TEST_F(InventoryRequests, WaitForThePendingResponse) {
  AddBomb();
  SendChanges();
  AddBomb();
  SendChanges();
  EXPECT_EQ(Requests.size(), 1u);

  Requests[0]();
  AddBomb();
  Items.ForceSyncServerNow();
  SendChanges();
  EXPECT_EQ(Requests.size(), 2u) << "the forced request must replace the waiting one";
}

TEST_F(InventoryRequests, DoNotWaitForOnesThatGetNoResponse) {
  for (int account = 0; account < 2; ++account) {
    AddBomb();
    SendChanges();
    Items.Reset();
  }
  EXPECT_EQ(Requests.size(), 2u) << "a new account must not wait for the last one's response";

  AddBomb();
  SendChanges();
  Requests.clear();
  AddBomb();
  SendChanges();
  EXPECT_EQ(Requests.size(), 1u) << "a dropped request must not block later ones";
}

TEST_F(Inventory, CombinesAccountFlags) {
  using enum UserType;
  Items.SetUserType(USER_TYPE_PAID, true);
  EXPECT_FALSE(Items.IsUserTypeExists(USER_TYPE_4)) << "it combines USER_TYPE_PAID and USER_TYPE_3";
  Items.SetUserType(USER_TYPE_NAME_CHANGED, true);
  EXPECT_EQ(Items.GetItemAmount(InventoryItemType::UserType),
            int(USER_TYPE_PAID) | int(USER_TYPE_NAME_CHANGED));
  Items.SetUserType(USER_TYPE_3, true);
  EXPECT_TRUE(Items.IsUserTypeExists(USER_TYPE_4));
}

TEST(HeldCoinsTest, CanOutliveTheRunAndNeverExceedTheBalance) {
  HeldCoins kept;
  {
    PlayerData data;
    data.Inventory.AddItemAmount(InventoryItemType::Coins, MaxInt, false);
    kept = HeldCoins(MaxInt);
    HeldCoins more(5);
    EXPECT_EQ(data.Inventory.DelayedCoins, MaxInt);
    kept.Join(std::move(more));
  }
  EXPECT_EQ(kept.Amount(), MaxInt);
}

TEST_F(Inventory, AdoptsTheServersBalances) {
  Items.DelayedCoins = 5;
  wire::InventoryMetaData server{
      .coins = 70, .shuffle = 2, .userType = 1, .life = 9, .lifeTime = "0 1577836800"};
  Items.SyncInventoryFromBackend(server, true);
  EXPECT_EQ(Items.GetItemAmount(InventoryItemType::Coins), 70);
  EXPECT_EQ(Items.GetItemAmount(InventoryItemType::Dice), 2);
  EXPECT_EQ(Items.GetItemAmount(InventoryItemType::Life), Items.DefaultUserLife) << "this is the maximum";
  EXPECT_EQ(Items.DelayedCoins, 0);
  EXPECT_TRUE(Data.User.IsPaidUser);
  EXPECT_FALSE(Items.AreThereUnsyncedItems());

  Items.DeltaInventorySyncTimeStamp = engine::Clock::Current().SecondsSinceStart();
  Items.SyncInventoryFromBackend(server, false);
  EXPECT_FALSE(Items.IsSynced(InventoryItemType::Coins));
  EXPECT_TRUE(Items.IsDeltaSyncInProgress()) << "the server hasn't received the merged balances yet";
}

TEST_F(Inventory, CachesNoChangesThatWereRolledBack) {
  Items.AddItemAmount(InventoryItemType::Coins, 10, false);
  {
    Transaction dropped(Data.Database);
    Items.AddItemAmount(InventoryItemType::Coins, 5, false);
    Items.AddItemAmount(InventoryItemType::Dice, 1, false);
  }
  EXPECT_EQ(Items.GetItemAmount(InventoryItemType::Coins), 10);
  EXPECT_EQ(Items.GetItemAmount(InventoryItemType::Dice), 0);
}

}  // namespace
}  // namespace game
