#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/player_data.h"
#include "engine/clock.h"
#include "wire/chest_messages.h"

namespace game {
namespace {

using enum InventoryItemType;

struct RewardsTest : testing::Test {
  engine::FakeClock Clock;
  PlayerData Data;

  // Draws rewards many times. Returns their types, each with all amounts that came up.
  static std::map<InventoryItemType, std::set<int>> DrawRewards(const std::function<Rewards()>& draw) {
    std::map<InventoryItemType, std::set<int>> drawn;
    for (int i = 0; i < 200; ++i)
      for (const Reward& reward : draw()) drawn[reward.Type].insert(reward.Amount);
    return drawn;
  }
};

TEST_F(RewardsTest, OpensTheLevelChestEveryTenLevels) {
  Data.Levels.SaveOrUpdateLevel(8, 1, 1);  // the player is on level 9
  EXPECT_FALSE(Data.Chests.UserHasTavoChest());
  EXPECT_FALSE(Data.Chests.IsTavoChestSynced());
  Data.Levels.SaveOrUpdateLevel(9, 1, 1);
  EXPECT_TRUE(Data.Chests.UserHasTavoChest());
  Data.Chests.UpdateLevelTavoChestId();
  EXPECT_EQ(Data.Chests.GetNextTavoChestLevel(), 20);
  Data.Chests.SyncChestsFromBackend(wire::ChestMetaData{.tavoChest = 25});
  EXPECT_TRUE(Data.Chests.IsTavoChestSynced());
  EXPECT_EQ(Data.Chests.GetNextTavoChestLevel(), 30);
}

// The boosters that are used during a level, such as the hammer, are unlocked at levels 10 to 20.
TEST_F(RewardsTest, PutsOnlyUnlockedBoostersIntoChests) {
  Data.Inventory.SetInitialValues();
  Data.Levels.SaveOrUpdateLevel(8, 1, 1);
  const std::set<int> one{1};
  EXPECT_EQ(DrawRewards([&] { return Data.Chests.GetTavoChestRewards(); }),
            (std::map<InventoryItemType, std::set<int>>{
                {Coins, {10, 15, 20, 25, 30}}, {Rocket, one}, {Bomb, one}, {DiscoBall, one}}));
  Data.Levels.SaveOrUpdateLevel(19, 1, 1);
  EXPECT_EQ(DrawRewards([&] { return Data.Chests.GetTeamChestRewards(); }),
            (std::map<InventoryItemType, std::set<int>>{{Coins, {200, 210, 220, 230, 240, 250}},
                                                        {Rocket, {3, 4}},
                                                        {Bomb, {3, 4}},
                                                        {DiscoBall, {3, 4}},
                                                        {Dice, {3, 4}},
                                                        {Hammer, {4, 5}},
                                                        {BoxingGlove, {4, 5}},
                                                        {Anvil, {4, 5}}}));
}

TEST_F(RewardsTest, PutsTwoDifferentBoostersIntoTheStarChest) {
  Data.Inventory.SetInitialValues();
  for (int i = 0; i < 50; ++i) {
    const Rewards star = Data.Chests.GetStarChestRewards();
    ASSERT_EQ(star.size(), 3u);
    EXPECT_NE(star[1].Type, star[2].Type);
  }
}

TEST_F(RewardsTest, PutsMissingLivesIntoTheStarChest) {
  Data.Inventory.SetItemAmount(Life, 1, true, false);
  const Rewards rewards = Data.Chests.GetStarChestRewards();
  ASSERT_EQ(rewards.size(), 3u);
  EXPECT_EQ(rewards[2], (Reward{Life, Data.Inventory.DefaultUserLife - 1}));
}

TEST_F(RewardsTest, OffersNoDailyBonusUntilTheLastOneIsConfirmed) {
  DailyBonusHelper& bonus = Data.DailyBonus;
  Data.Levels.SaveOrUpdateLevel(bonus.MinLevel - 1, 1, 1);
  bonus.InformDailyBonusAvailability(true);
  EXPECT_FALSE(bonus.IsDailyBonusAvailable());
  Data.Levels.SaveOrUpdateLevel(bonus.MinLevel, 1, 1);
  EXPECT_TRUE(bonus.IsDailyBonusAvailable());

  const Rewards cards = bonus.GetDailyBonusRewards();
  for (size_t i = 0; i < cards.size(); ++i) EXPECT_EQ(bonus.PickDailyBonusReward(int(i)), cards[i]);
  EXPECT_EQ(std::ranges::count(cards, Reward{Life, 5}), 1);
  bonus.WaitForClaim();
  Clock.Advance(90);
  EXPECT_EQ(bonus.GetClaimDuration(), 90);
  Clock.Advance(-3600);
  EXPECT_EQ(bonus.GetClaimDuration(), 0) << "the duration must not be negative if the clock was set back";
  EXPECT_FALSE(bonus.IsDailyBonusAvailable());
  bonus.InformDailyBonusAvailability(false);
  bonus.ClaimDailyBonus(true);
  EXPECT_TRUE(bonus.IsDailyBonusAvailable());
}

TEST_F(RewardsTest, AddsCoinsFromCardsToTheCounterAndLivesToTheInbox) {
  EXPECT_EQ(Data.DailyBonus.ClaimDailyBonusClicked(Coins, 50).Amount(), 50);
  EXPECT_EQ(Data.Inventory.GetItemAmount(Coins), 50);
  Data.DailyBonus.ClaimDailyBonusClicked(Life, 5);
  EXPECT_EQ(Data.Inbox.GetCountByType(InboxDAO::DAILY_BONUS_LIVES_TYPE), 5);
  EXPECT_EQ(Data.Inventory.GetItemAmount(Life), 0);
}

TEST_F(RewardsTest, OffersNoLivesInCashMode) {
  Data.Lives.SetDefaultData(3, 600);  // starts cash mode
  const Rewards cards = Data.DailyBonus.GetDailyBonusRewards();
  EXPECT_EQ(cards.size(), 9);
  EXPECT_EQ(std::ranges::count(cards, Life, &Reward::Type), 0);
}

}  // namespace
}  // namespace game
