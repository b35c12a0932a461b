#include "data/inventory_helper.h"

#include <gtest/gtest.h>

#include <limits>

#include "data/inventory_item_type.h"
#include "data/player_data.h"
#include "engine/loop.h"
#include "wire/progress_messages.h"

namespace game {
namespace {

struct Inventory : testing::Test {
  engine::Loop Loop;
  PlayerData Data;
  InventoryHelper& Items = Data.Inventory;

  // Returns the rows of the table, without using the cache.
  DataTable Stored() {
    return Data.Database.ExecuteQuery("select itemId, amount, synced from Inventory order by itemId");
  }
};

TEST_F(Inventory, GivesNewPlayersCoinsAndLivesOnce) {
  EXPECT_EQ(Items.GetItemAmount(InventoryItemType::Coins), 0);
  EXPECT_EQ(Stored(), DataTable());
  Items.SetInitialValues();
  EXPECT_EQ(Stored(), (DataTable{{1, 200, 0}, {12, 5, 0}}));
  EXPECT_TRUE(Items.SpendItemIfPossible(InventoryItemType::Coins, 200, false));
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
  EXPECT_EQ(Stored(), (DataTable{{2, 3, 1}}));
  EXPECT_EQ(Items.AddItemAmount(hammer, std::numeric_limits<int>::max(), false),
            std::numeric_limits<int>::max());
}

TEST_F(Inventory, SendsAllChangesOfAFrameTogether) {
  std::vector<std::function<void()>> requests;
  Items.SyncRequested.Subscribe([&](std::function<void()> replied) { requests.push_back(replied); });
  for (int i = 0; i < 3; ++i) Items.AddItemAmount(InventoryItemType::Bomb, 1, true);
  Loop.Step();
  Loop.Step();
  ASSERT_EQ(requests.size(), 1u);

  Items.AddItemAmount(InventoryItemType::Bomb, 1, true);
  Loop.Step();
  Loop.Step();
  EXPECT_EQ(requests.size(), 1u) << "changes must wait for the pending response";

  requests[0]();
  Items.AddItemAmount(InventoryItemType::Bomb, 1, true);
  Items.ForceSyncServerNow();
  Loop.Step();
  Loop.Step();
  EXPECT_EQ(requests.size(), 2u) << "the forced sync must replace the waiting one";

  requests[1]();
  Items.AddItemAmount(InventoryItemType::Bomb, 1, true);
  Items.MarkInventoriesAsSynced();
  Loop.Step();
  Loop.Step();
  EXPECT_EQ(requests.size(), 2u) << "there are no changes to send";

  for (int account : {1, 2}) {
    Items.AddItemAmount(InventoryItemType::Bomb, account, true);
    Loop.Step();
    Loop.Step();
    Items.Reset();
  }
  EXPECT_EQ(requests.size(), 4u) << "a new account must not wait for the last one's response";

  Items.AddItemAmount(InventoryItemType::Bomb, 1, true);
  Loop.Step();
  Loop.Step();
  requests.clear();
  Items.AddItemAmount(InventoryItemType::Bomb, 1, true);
  Loop.Step();
  Loop.Step();
  EXPECT_EQ(requests.size(), 1u) << "a dropped request must not block later ones";
}

TEST_F(Inventory, CombinesAccountFlags) {
  Items.SetUserType(UserType::USER_TYPE_PAID, true);
  EXPECT_FALSE(Items.IsUserTypeExists(UserType::USER_TYPE_4));
  Items.SetUserType(UserType::USER_TYPE_NAME_CHANGED, true);
  EXPECT_EQ(Items.GetItemAmount(InventoryItemType::UserType), 3);
  Items.SetUserType(UserType::USER_TYPE_3, true);
  EXPECT_TRUE(Items.IsUserTypeExists(UserType::USER_TYPE_4));
}

TEST(HeldCoinsTest, CanOutliveTheRunAndNeverExceedTheBalance) {
  HeldCoins kept;
  {
    PlayerData data;
    data.Inventory.AddItemAmount(InventoryItemType::Coins, std::numeric_limits<int>::max(), false);
    kept = HeldCoins(std::numeric_limits<int>::max());
    HeldCoins more(5);
    EXPECT_EQ(data.Inventory.DelayedCoins, std::numeric_limits<int>::max());
    kept.Join(std::move(more));
  }
  EXPECT_EQ(kept.Amount(), std::numeric_limits<int>::max());
}

TEST_F(Inventory, AdoptsTheServersBalances) {
  Items.DelayedCoins = 5;
  wire::InventoryMetaData server{
      .coins = 70, .shuffle = 2, .userType = 1, .life = 9, .lifeTime = "0 1577836800"};
  Items.SyncInventoryFromBackend(server, true);
  EXPECT_EQ(Items.GetItemAmount(InventoryItemType::Coins), 70);
  EXPECT_EQ(Items.GetItemAmount(InventoryItemType::Dice), 2);
  EXPECT_EQ(Items.GetItemAmount(InventoryItemType::Life), 5);
  EXPECT_EQ(Items.DelayedCoins, 0);
  EXPECT_TRUE(Data.User.IsPaidUser);
  EXPECT_FALSE(Items.AreThereUnsyncedItems());

  Items.DeltaInventorySyncTimeStamp = 30;
  Items.SyncInventoryFromBackend(server, false);
  EXPECT_FALSE(Items.IsSynced(InventoryItemType::Coins));
  EXPECT_EQ(Items.DeltaInventorySyncTimeStamp, 30);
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
