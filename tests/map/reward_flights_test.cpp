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

struct RewardFlightsTest : testing::Test {
  RewardFlightsTest() { Map.StepUntilSettled(); }
  // Runs the given number of frames, and returns the successive values of the coin counter.
  std::string CounterValues(int frames) {
    std::string counts;
    for (int i = 0; i < frames; ++i) {
      Map.Step();
      if (!counts.ends_with(Map.TextAt(CoinCount) + " ")) counts += Map.TextAt(CoinCount) + " ";
    }
    return counts;
  }
  MapFixture Map{{.LevelsWon = 12}};
  InventoryHelper& Inventory = Map.Run.Data->Inventory;
};

TEST_F(RewardFlightsTest, TheCounterRisesWithEachCoinThatLands) {
  using enum InventoryItemType;
  while (Map.Run.Data->Lives.UseLife()) {
  }
  HeldCoins coins = Gifts::Claim({{Coins, 7}, {Rocket, 2}, {Life, 5}});
  EXPECT_EQ(Inventory.GetItemAmount(Coins), 207);
  EXPECT_EQ(Inventory.GetItemAmount(Rocket), 2);
  EXPECT_EQ(Map.Run.Data->Lives.GetNumberOfLives(), 5);
  int frame = 0, done = 0;
  MapUIAnimationController::StartCoinCollectAnimation(std::move(coins), 3, {0, 0, 0}, [&] { done = frame; });
  std::string counts;
  for (; frame < 180; ++frame) counts += CounterValues(1);
  EXPECT_NE(counts.find("200 203 "), counts.npos);
  EXPECT_EQ(Inventory.DelayedCoins, 0);
  EXPECT_EQ(Map.TextAt(CoinCount), "207");
  EXPECT_NEAR(done, 120, 2) << "0.1 s after the last coin";
}

TEST_F(RewardFlightsTest, CoinsThatDoNotFlyAreCountedImmediately) {
  const auto claim = [] { return Gifts::Claim({{InventoryItemType::Coins, 20}}); };
  bool done = false;
  MapUIAnimationController::StartCoinCollectAnimation(claim(), 0, {0, 0, 0}, [&] { done = true; });
  EXPECT_TRUE(done);
  MapUIAnimationController::StartCoinCollectAnimationWithKey(claim(), "LifeReq5");
  EXPECT_EQ(Inventory.DelayedCoins, 0);
  MapUIAnimationController::StartCoinCollectAnimation(claim(), 10, {0, 0, 0});
  Map.Step(110);               // some coins have landed
  Inventory.DelayedCoins = 0;  // the server has sent new balances
  Map.Step(100);
  EXPECT_EQ(Inventory.DelayedCoins, 0);
  EXPECT_EQ(Map.TextAt(CoinCount), "260");
  MapUIAnimationController::StartCoinCollectAnimation(claim(), 10, {0, 0, 0});
  Map.Step(110);
  Map.Loop.LoadScene("NewMapScene");
  Map.Step(3);
  EXPECT_EQ(Inventory.DelayedCoins, 0) << "coins in flight must count when the map is left";
  MapUIAnimationController::Instance()->Host().Destroy();
  Map.Step();
  MapUIAnimationController::StartCoinCollectAnimation(claim(), 10, {0, 0, 0});
  EXPECT_EQ(Inventory.DelayedCoins, 0) << "coins must count without a map";
}

TEST_F(RewardFlightsTest, LivesFlyToTheInboxAndCoinsForHelpStartAtTheRequest) {
  EXPECT_FALSE(Map.At("BottomPanel/Lives/Inbox").Active());
  Map.Run.Data->Inbox.AddEntry("Daily Bonus", "1", 0, InboxDAO::DAILY_BONUS_LIVES_TYPE);
  MapUIAnimationController::StartLifeCollectAnimation(1, 5, {0, 0, 0});
  Map.Step(150);
  EXPECT_EQ(Map.TextAt(LifeCount), "1");
  EXPECT_TRUE(Map.At("BottomPanel/Lives/Inbox").Active());

  MapUIAnimationController& flights = *MapUIAnimationController::Instance();
  int refused = 0;
  flights.PositionDictionary["LifeReq5"] = {engine::Ref(Map.At("Pages/Map")), [&] { ++refused; }};
  MapUIAnimationController::InformTeamLeaveAndRequestLimit(90, 5);
  EXPECT_EQ(refused, 1);
  EXPECT_EQ(ToastManager::Instance()->ErrorMessage->TextItSelf->Text(), "You can help again in 2 minutes.");
  MapUIAnimationController::StartCoinCollectAnimationWithKey(Gifts::Claim({{InventoryItemType::Coins, 2}}),
                                                             "LifeReq5");
  EXPECT_EQ(Inventory.DelayedCoins, 2);
  EXPECT_TRUE(flights.PositionDictionary.empty());
  Map.Step(150);
  EXPECT_EQ(Inventory.DelayedCoins, 0);
}

}  // namespace
}  // namespace game
