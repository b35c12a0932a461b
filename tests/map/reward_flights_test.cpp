// Rewards are added to the player's balances and fly to their counters.
#include <gtest/gtest.h>

#include "data/gifts.h"
#include "data/inventory_item_type.h"
#include "map/map_ui_animation_controller.h"
#include "support/map_fixture.h"
#include "ui/fading_and_floating_text.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

constexpr const char* CoinCount = "TopPanel/Coins/Text";
constexpr const char* LifeCount = "BottomPanel/Lives/Inbox/Count";

const auto claim = [] { return Gifts::Claim({{InventoryItemType::Coins, 20}}); };

struct RewardFlightsTest : testing::Test {
  RewardFlightsTest() { Map.StepUntilSettled(); }
  int CoinCounter() const { return std::stoi(Map.TextAt(CoinCount)); }
  // Lets some coins fly, and steps until the first one lands.
  void WaitForFirstCoin() {
    MapUIAnimationController::StartCoinCollectAnimation(claim(), 10, {0, 0, 0});
    const int all = Inventory.DelayedCoins;
    EXPECT_GT(all, 0);
    EXPECT_TRUE(Map.StepUntil([&] { return Inventory.DelayedCoins < all; }));
  }
  // Gives a life to a teammate, whose request is visible on the page. `onRefused` is called if the server
  // refuses it.
  void GiveLife(std::function<void()> onRefused = {}) {
    MapUIAnimationController::Instance()->PositionDictionary["LifeReq5"] = {engine::Ref(Map.At("Pages/Map")),
                                                                            std::move(onRefused)};
  }

  static constexpr int64_t Teammate = 5;
  MapFixture Map{{.LevelsWon = 12}};
  InventoryHelper& Inventory = Map.Run.Data->Inventory;
};

TEST_F(RewardFlightsTest, TheCounterRisesWithEachCoinThatLands) {
  using enum InventoryItemType;
  while (Map.Run.Data->Lives.UseLife()) {
  }
  const int before = Inventory.GetItemAmount(Coins);
  HeldCoins coins = Gifts::Claim({{Coins, 7}, {Rocket, 2}, {Life, 5}});
  EXPECT_EQ(Inventory.GetItemAmount(Coins), before + 7);
  EXPECT_EQ(Inventory.GetItemAmount(Rocket), 2);
  EXPECT_EQ(Map.Run.Data->Lives.GetNumberOfLives(), 5);
  int frame = 0, lastLanding = 0, done = 0;
  constexpr int flyingCoins = 3;  // the seven coins are shown as three
  MapUIAnimationController::StartCoinCollectAnimation(std::move(coins), flyingCoins, {0, 0, 0},
                                                      [&] { done = frame; });
  std::vector<int> counts{before};
  for (; frame < 180; ++frame) {
    Map.Step();
    if (CoinCounter() == counts.back()) continue;
    counts.push_back(CoinCounter());
    lastLanding = frame;
  }
  EXPECT_EQ(counts, (std::vector{before, before + 3, before + 5, before + 7}));
  EXPECT_EQ(Inventory.DelayedCoins, 0);
  EXPECT_NEAR(done, lastLanding + 6, 2) << "0.1 s after the last coin";
}

TEST_F(RewardFlightsTest, CoinsThatDoNotFlyAreCountedImmediately) {
  bool done = false;
  MapUIAnimationController::StartCoinCollectAnimation(claim(), 0, {0, 0, 0}, [&] { done = true; });
  EXPECT_TRUE(done);
  MapUIAnimationController::StartCoinCollectAnimationWithKey(claim(), "LifeReq5");
  EXPECT_EQ(Inventory.DelayedCoins, 0);
}

TEST_F(RewardFlightsTest, CoinsInFlightAreNotCountedAgainAfterNewBalancesFromTheServer) {
  WaitForFirstCoin();
  Inventory.DelayedCoins = 0;  // as if the server had sent new balances
  Map.Step(100);
  EXPECT_EQ(Inventory.DelayedCoins, 0);
  EXPECT_EQ(CoinCounter(), Inventory.GetItemAmount(InventoryItemType::Coins));
}

TEST_F(RewardFlightsTest, CoinsAreCountedWhenTheMapIsLeft) {
  WaitForFirstCoin();
  Map.Loop.LoadScene("NewMapScene");
  Map.Step(3);
  EXPECT_EQ(Inventory.DelayedCoins, 0) << "coins in flight must count when the map is left";
  MapUIAnimationController::Instance()->Host().Destroy();
  Map.Step();
  MapUIAnimationController::StartCoinCollectAnimation(claim(), 10, {0, 0, 0});
  EXPECT_EQ(Inventory.DelayedCoins, 0) << "coins must count without a map";
}

TEST_F(RewardFlightsTest, LivesFlyToTheInbox) {
  EXPECT_FALSE(Map.At("BottomPanel/Lives/Inbox").Active());
  Map.Run.Data->Inbox.AddEntry("Daily Bonus", "1", 0, InboxDAO::DAILY_BONUS_LIVES_TYPE);
  MapUIAnimationController::StartLifeCollectAnimation(1, 5, {0, 0, 0});
  Map.Step(150);
  EXPECT_EQ(Map.TextAt(LifeCount), "1");
  EXPECT_TRUE(Map.At("BottomPanel/Lives/Inbox").Active());
}

TEST_F(RewardFlightsTest, CoinsForHelpStartAtTheRequest) {
  GiveLife();
  MapUIAnimationController::StartCoinCollectAnimationWithKey(claim(), "LifeReq5");
  EXPECT_GT(Inventory.DelayedCoins, 0);
  EXPECT_TRUE(MapUIAnimationController::Instance()->PositionDictionary.empty());
  EXPECT_TRUE(Map.StepUntil([&] { return Inventory.DelayedCoins == 0; }));
}

TEST_F(RewardFlightsTest, APlayerWhoHelpsTooOftenIsToldHowLongToWait) {
  int refused = 0;
  GiveLife([&] { ++refused; });
  constexpr int seconds = 90;
  MapUIAnimationController::InformTeamLeaveAndRequestLimit(seconds, Teammate);
  EXPECT_EQ(refused, 1);
  EXPECT_EQ(ToastManager::Instance()->ErrorMessage->TextItSelf->Text(), "You can help again in 2 minutes.");
}

}  // namespace
}  // namespace game
