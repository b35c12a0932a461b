// Dialogs that give players something, and the one that asks them for a rating.
#include <gtest/gtest.h>

#include "backend/network_helper.h"
#include "cash/rate_us_for_cash_one.h"
#include "data/inbox_dao.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "dialogs/daily_bonus_dialog.h"
#include "dialogs/star_chest_dialog.h"
#include "dialogs/tavo_chest_item.h"
#include "engine/template.h"
#include "engine/texts.h"
#include "shell/addresses.h"
#include "support/map_fixture.h"

namespace game {
namespace {

using enum InventoryItemType;

// Returns how much the player has of everything that can be a gift, except lives.
std::map<InventoryItemType, int> OwnedGifts() {
  std::map<InventoryItemType, int> owned;
  for (const auto type : {Coins, Hammer, Anvil, BoxingGlove, Rocket, Bomb, DiscoBall, Dice})
    owned[type] = InventoryHelper::Instance()->GetItemAmount(type);
  return owned;
}

class GiftDialogsTest : public testing::Test {
 protected:
  ~GiftDialogsTest() override { engine::ResetPerRun(); }

  static std::string CoinCounter(const MapFixture& map) { return map.TextAt("TopPanel/Coins/Text"); }
  // Presses this part of the dialog as soon as it is visible.
  static void Press(const MapFixture& map, const char* part) {
    WaitFor(map, part);
    map.Press(part);
  }
  static void WaitFor(const MapFixture& map, const char* part) {
    const engine::Node& node = map.Part(part);
    for (int i = 0; i < 900 && !(node.Active() && node.Scale().x > 0.9f); ++i) map.Step();
  }
};

TEST_F(GiftDialogsTest, TheLevelChestGivesThreePrizesOnceAndItsCoinsFly) {
  MapFixture map({.LevelsWon = 9});
  map.Step(60);
  map.Tap("Pages/Map/Bottom/LevelChest");
  const auto before = OwnedGifts();
  Press(map, "Open");
  map.Part("Open").SetActive(true);
  map.Press("Open");  // a second time
  WaitFor(map, "Claim");
  std::string places;
  const engine::Node& cards = map.Part("Cards");
  cards.ForEachChild([&](const engine::Node& card) {
    places += std::to_string(int(std::lround(cards.Position().x + card.Position().x))) + " ";
  });
  EXPECT_EQ(places, "-3 0 3 ");
  map.Press("Claim");  // before the prizes are granted automatically

  auto after = OwnedGifts();
  int coins = after[Coins] - before.at(Coins), others = 0;
  for (const auto& [type, count] : after) others += type == Coins ? 0 : count - before.at(type);
  EXPECT_TRUE(coins >= 10 && coins <= 30);
  EXPECT_EQ(others, 2);
  EXPECT_EQ(CoinCounter(map), std::to_string(before.at(Coins))) << "the coins still have to fly";
  map.Step(300);
  EXPECT_EQ(CoinCounter(map), std::to_string(after[Coins]));
  EXPECT_EQ(OwnedGifts(), after);
  map.StepUntilSettled();
  map.Tap("Pages/Map/Bottom/LevelChest");
  EXPECT_EQ(map.Front(), "ChestInfoDialog");
  EXPECT_EQ(map.Text("Message"), "Reach level 20 to open this chest.");
}

TEST_F(GiftDialogsTest, TheStarChestKeepsSurplusStarsAndRefillsLives) {
  const struct {
    int Stars, Lives, Left;
    const char* LastCard;
  } cases[] = {{22, 3, 2, "Full"}, {20, 5, 0, "+1"}, {45, 4, 5, "+1"}};
  for (const auto& [stars, lives, left, lastCard] : cases) {
    MapFixture map({.LevelsWon = 21, .Stars = stars});
    LifeStatusHelper& status = map.Run.Data->Lives;
    while (status.CurrentLifeData().LivesCount > lives) status.UseLife();
    map.StepUntilSettled();
    map.Tap("Pages/Map/Bottom/StarChest");
    Press(map, "Open");
    WaitFor(map, "Claim");
    const auto* card = map.Part("Cards").Child(2).Get<TavoChestItem>();
    EXPECT_EQ(card->CountText->Text(), lastCard);
    map.Step(31);
    EXPECT_EQ(InventoryHelper::Instance()->GetItemAmount(Stars), left)
        << "the prizes must be granted without a tap";
    EXPECT_EQ(status.CurrentLifeData().LivesCount, lastCard == std::string("Full") ? 5 : lives);
    map.Press("Claim");
    map.Step(120);
    EXPECT_EQ(map.TextAt("Pages/Map/Bottom/StarChest/Button/Closed/Count"), std::to_string(left) + "/20");
  }
}

TEST_F(GiftDialogsTest, CoinsThatNeverFlyAreCountedImmediately) {
  MapFixture map({.LevelsWon = 9});
  map.Run.Dialogs.ShowDialog("TavoChestDialog");
  Press(map, "Open");
  WaitFor(map, "Claim");
  map.Step(31);
  EXPECT_GT(InventoryHelper::Instance()->DelayedCoins, 0);
  map.Run.Dialogs.ClearAll(true);  // as in a scene change
  map.Step();
  EXPECT_EQ(InventoryHelper::Instance()->DelayedCoins, 0);
}

TEST_F(GiftDialogsTest, AChestContinuesAfterAnotherDialogHasCoveredIt) {
  for (const int steps : {10, 60, 100, 160}) {  // before, during and after the chest's fall, and as it opens
    SCOPED_TRACE(steps);
    MapFixture map({.LevelsWon = 19});
    map.StepUntilSettled();
    map.Run.Dialogs.ShowDialog("TavoChestDialog");
    map.Step(std::min(steps, 140));
    if (steps > 140) map.Press("Open"), map.Step(2);
    map.Run.Dialogs.ShowDialog("NoConnectionDialog");
    map.Step(60);
    map.Run.Dialogs.CloseCurrentDialog();
    map.Step(60);
    ASSERT_EQ(map.Front(), "TavoChestDialog");
    if (steps <= 140) Press(map, steps == 100 ? "Open" : "Open/Chest");
    Press(map, "Claim");
    map.StepUntilSettled();
    EXPECT_EQ(map.Front(), "");
  }
}

TEST_F(GiftDialogsTest, ACardCountsUpToItsAmount) {
  engine::Loop loop;
  for (const Reward& reward : {Reward{Coins, 240}, Reward{Rocket, 4}}) {
    auto& card = *engine::Template::Find("Gifts/chest_card")->Instantiate().Get<TavoChestItem>();
    card.SetContent(reward);
    card.ShowFront();
    card.PlayCountAnimation();
    int last = -1, rises = 0;
    for (int i = 0; i < 240; ++i) {
      loop.Step(false);
      if (!card.CountText->Host().Active()) continue;
      const int shown = std::stoi(card.CountText->Text());
      EXPECT_GE(shown, last);
      rises += shown > last;
      last = shown;
    }
    EXPECT_EQ(last, reward.Amount);
    EXPECT_GE(rises, 4);
  }
}

TEST_F(GiftDialogsTest, ThePlayerGetsOneCardOfTheDailyBonusAndSeesTheOthers) {
  for (const InventoryItemType wanted : {Coins, Life, Hammer}) {
    SCOPED_TRACE(Name(wanted));
    MapFixture map({.LevelsWon = 26, .DailyBonus = true});
    map.StepUntilSettled();
    auto before = OwnedGifts();
    map.Tap("Pages/Map/Top/DailyBonus");
    map.Step(20);
    const DailyBonusHelper& bonus = map.Run.Data->DailyBonus;
    int card = 0;
    while (bonus.PickDailyBonusReward(card).Type != wanted) ++card;
    const auto press = [&](int id) {
      map.Tap(engine::Vec2(map.Part("Cards").Child(size_t(id)).WorldPosition()));
    };
    press(card);
    EXPECT_FALSE(bonus.IsDailyBonusWaitingForClaim()) << "the cards are still being dealt";
    map.Step(90);
    press(card);
    press((card + 1) % 9);
    EXPECT_TRUE(bonus.IsDailyBonusWaitingForClaim());
    if (wanted == Life)
      EXPECT_EQ(InboxDAO::Instance()->GetCount(), 5);
    else
      before[wanted] += wanted == Coins ? 50 : 1;
    EXPECT_EQ(OwnedGifts(), before) << "the reward must be stored as soon as it is picked";
    map.Step(150);
    map.Part("Cards").ForEachChild(
        [](const engine::Node& shown) { EXPECT_TRUE(shown.Find("Card/Front")->Active()); });
    Press(map, "Claim");
    EXPECT_EQ(OwnedGifts(), before);
    EXPECT_FALSE(map.At("Pages/Map/Top/DailyBonus").Active());
    map.Step(240);
    EXPECT_EQ(CoinCounter(map), std::to_string(before[Coins]));
  }
}

TEST_F(GiftDialogsTest, PlayersAreAskedForARatingAfterSomeLevelsUntilTheyGiveOne) {
  MapFixture map({.LevelsWon = 4});
  const auto due = [] {
    std::string levels;
    for (int level = 1; level < 300; ++level)
      if (RateUsDialog::ShouldDisplayRateUsForLevel(level)) levels += std::to_string(level) + " ";
    return levels;
  };
  NetworkHelper::Connected = false;
  EXPECT_EQ(due(), "");
  NetworkHelper::Connected = true;
  EXPECT_EQ(due(), "") << "the game has no page in the store";
  SetAddress("Store", "https://example.com");
  EXPECT_EQ(due(), "10 26 45 68 95 113 137 154 178 205 ");
  RateUsDialog::RateUsDisplayedForLevel(12);
  RateUsDialog::RateUsDisplayedForLevel(95);
  EXPECT_EQ(due(), "113 137 154 178 205 ");

  int closed = 0;
  const auto ask = [&] {
    auto* dialog = map.Run.Dialogs.ShowDialog<RateUsForCashOne>("RateUsForCashOne");
    dialog->OnClose = [&] { ++closed; };
    map.Step(30);
  };
  ask();
  map.Press("Close");
  EXPECT_EQ(closed, 1);
  EXPECT_NE(due(), "");
  ask();
  map.Press("Stars/Star4");
  map.Step(30);
  EXPECT_EQ(map.Front(), "RateUsDialog");
  EXPECT_TRUE(map.Part("Stars/Star4/Full").Active());
  EXPECT_FALSE(map.Part("Stars/Star5/Full").Active());
  EXPECT_EQ(closed, 1);
  EXPECT_EQ(map.Text("Message"), engine::Term("Dialog_RateUsDialog_Message"));
  map.Press("Rate");
  EXPECT_EQ(closed, 2);
  EXPECT_EQ(due(), "");
  ask();
  map.Press("Stars/Star5");
  map.Step(30);
  EXPECT_EQ(map.Text("Message"), engine::Term("Dialog_RateUsDialog_Store"))
      << "the player must be told that this opens the store";
}

}  // namespace
}  // namespace game
