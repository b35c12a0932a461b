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
#include "dialogs/tavo_chest_dialog.h"
#include "dialogs/tavo_chest_item.h"
#include "engine/animator.h"
#include "engine/template.h"
#include "engine/texts.h"
#include "shell/addresses.h"
#include "support/map_fixture.h"

namespace game {
namespace {

using enum InventoryItemType;

constexpr int GrantingSteps = 31;  // steps after which a chest's prizes are granted without a tap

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
    EXPECT_TRUE(map.StepUntil([&] { return node.Active() && node.Scale().x > 0.9f; })) << part;
  }
  // Covers the dialog of a chest with another one for a second. Then gives the chest time to fall again.
  static void CoverChest(MapFixture& map) {
    map.Run.Dialogs.ShowDialog("NoConnectionDialog");
    map.Step(60);
    map.Run.Dialogs.CloseCurrentDialog();
    map.Step(60);
    ASSERT_EQ(map.Front(), "TavoChestDialog");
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
  EXPECT_EQ(places, "-3 0 3 ") << "three cards must lie side by side";
  map.Press("Claim");  // before the prizes are granted automatically

  auto after = OwnedGifts();
  int coins = after[Coins] - before.at(Coins), boosters = 0;
  for (const auto& [type, count] : after) boosters += type == Coins ? 0 : count - before.at(type);
  EXPECT_TRUE(coins >= 10 && coins <= 30) << coins;
  EXPECT_EQ(boosters, 2);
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
    const char* Description;
    int Stars, Lives, Left;
    const char* LastCard;
  } cases[] = {{"lives are missing", 22, 3, 2, "Full"},
               {"the lives are full", 20, 5, 0, "+1"},
               {"enough stars for two chests", 45, 4, 5, "+1"}};
  for (const auto& [description, stars, lives, left, lastCard] : cases) {
    SCOPED_TRACE(description);
    MapFixture map({.LevelsWon = 21, .Stars = stars});
    LifeStatusHelper& status = map.Run.Data->Lives;
    while (status.CurrentLifeData().LivesCount > lives) status.UseLife();
    map.StepUntilSettled();
    map.Tap("Pages/Map/Bottom/StarChest");
    Press(map, "Open");
    WaitFor(map, "Claim");
    const auto* card = map.Part("Cards").Child(2).Get<TavoChestItem>();
    EXPECT_EQ(card->CountText->Text(), lastCard);
    map.Step(GrantingSteps);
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
  map.Step(GrantingSteps);
  EXPECT_GT(InventoryHelper::Instance()->DelayedCoins, 0);
  map.Run.Dialogs.ClearAll(true);  // as in a scene change
  map.Step();
  EXPECT_EQ(InventoryHelper::Instance()->DelayedCoins, 0);
}

TEST_F(GiftDialogsTest, AChestContinuesAfterAnotherDialogHasCoveredIt) {
  const struct {
    const char* CoveredWhen;
    int Steps;           // after the dialog was shown
    const char* Button;  // pressed afterwards to open the chest
  } cases[] = {{"the chest is about to fall", 10, "Open/Chest"},
               {"the chest is falling", 60, "Open/Chest"},
               {"the chest has landed", 100, "Open"}};
  for (const auto& [coveredWhen, steps, button] : cases) {
    SCOPED_TRACE(coveredWhen);
    MapFixture map({.LevelsWon = 19});
    map.StepUntilSettled();
    map.Run.Dialogs.ShowDialog("TavoChestDialog");
    map.Step(steps);
    CoverChest(map);
    Press(map, button);
    Press(map, "Claim");
    map.StepUntilSettled();
    EXPECT_EQ(map.Front(), "");
  }
}

// A closed chest moves now and then. If it is moving when it is tapped, the first card has to wait.
TEST_F(GiftDialogsTest, AnOpenedChestContinuesAfterAnotherDialogHasCoveredIt) {
  for (const bool isMoving : {false, true}) {
    SCOPED_TRACE(isMoving);
    MapFixture map({.LevelsWon = 19});
    map.StepUntilSettled();
    const auto& dialog = *map.Run.Dialogs.ShowDialog<TavoChestDialog>("TavoChestDialog");
    WaitFor(map, "Open");
    ASSERT_TRUE(map.StepUntil([&] { return dialog.ChestAnimation->IsPlaying() == isMoving; }));
    map.Press("Open");
    CoverChest(map);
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
  for (const Reward& wanted : {Reward{Coins, 50}, Reward{Life, 5}, Reward{Hammer, 1}}) {
    SCOPED_TRACE(Name(wanted.Type));
    MapFixture map({.LevelsWon = 26, .DailyBonus = true});
    map.StepUntilSettled();
    auto before = OwnedGifts();
    map.Tap("Pages/Map/Top/DailyBonus");
    map.Step(20);
    const DailyBonusHelper& bonus = map.Run.Data->DailyBonus;
    int card = 0;
    while (bonus.PickDailyBonusReward(card) != wanted) ++card;
    const auto press = [&](int id) {
      map.Tap(engine::Vec2(map.Part("Cards").Child(size_t(id)).WorldPosition()));
    };
    press(card);
    EXPECT_FALSE(bonus.IsDailyBonusWaitingForClaim()) << "the cards are still being dealt";
    map.Step(90);
    press(card);
    press((card + 1) % 9);
    EXPECT_TRUE(bonus.IsDailyBonusWaitingForClaim());
    if (wanted.Type == Life)
      EXPECT_EQ(InboxDAO::Instance()->GetCount(), wanted.Amount);
    else
      before[wanted.Type] += wanted.Amount;
    EXPECT_EQ(OwnedGifts(), before) << "the reward must be stored as soon as it is picked";
    map.Step(150);
    map.Part("Cards").ForEachChild(
        [](const engine::Node& shown) { EXPECT_TRUE(shown.Find("Card/Front")->Active()); });
    Press(map, "Claim");
    EXPECT_EQ(OwnedGifts(), before);
    EXPECT_FALSE(map.At("Pages/Map/Top/DailyBonus").Active());
    map.Step(240);
    EXPECT_EQ(CoinCounter(map), std::to_string(before[Coins]));
    EXPECT_EQ(map.At("Pages/Lives/Inbox").Active(), wanted.Type == Life)
        << "the lives must be on their page before the player swipes to it";
  }
}

// The button shrinks before the rest of the dialog has disappeared.
TEST_F(GiftDialogsTest, AClaimButtonStaysAwayEvenIfItWasStillGrowingWhenTapped) {
  MapFixture map({.LevelsWon = 19});
  map.StepUntilSettled();
  for (const char* dialog : {"DailyBonusDialog", "TavoChestDialog"}) {
    map.Run.Dialogs.ShowDialog(dialog);
    map.Step(90);  // until the cards have been dealt, or the chest is falling
    if (map.Front() == "DailyBonusDialog")
      map.Tap(engine::Vec2(map.Part("Cards").Child(0).WorldPosition()));
    else
      Press(map, "Open");
    const engine::Ref claim(map.Part("Claim"));
    ASSERT_TRUE(map.StepUntil([&] { return claim->Active(); }));
    map.Step(3);
    map.Press("Claim");
    ASSERT_TRUE(map.StepUntil([&] { return claim->Scale().x < 0.01f; }));
    EXPECT_TRUE(map.StepUntil([&] { return !claim || claim->Scale().x > 0.01f; }));
    EXPECT_FALSE(claim) << dialog;
    map.WaitForDialog("");
  }
}

// Returns the levels after which the player is asked for a rating.
std::string LevelsWithRating() {
  std::string levels;
  for (int level = 1; level < 300; ++level)
    if (RateUsDialog::ShouldDisplayRateUsForLevel(level)) levels += std::to_string(level) + " ";
  return levels;
}

TEST_F(GiftDialogsTest, PlayersAreAskedForARatingAfterSomeLevels) {
  const MapFixture map({.LevelsWon = 4});
  NetworkHelper::Connected = false;
  EXPECT_EQ(LevelsWithRating(), "");
  NetworkHelper::Connected = true;
  EXPECT_EQ(LevelsWithRating(), "") << "the game has no page in the store";
  SetAddress("Store", "https://example.com");
  EXPECT_EQ(LevelsWithRating(), "10 26 45 68 95 113 137 154 178 205 ");
  RateUsDialog::RateUsDisplayedForLevel(12);
  RateUsDialog::RateUsDisplayedForLevel(95);
  EXPECT_EQ(LevelsWithRating(), "113 137 154 178 205 ");
}

// The player is asked for a rating.
struct RatingTest : GiftDialogsTest {
  RatingTest() {
    NetworkHelper::Connected = true;
    SetAddress("Store", "https://example.com");
    map.Run.Dialogs.ShowDialog<RateUsForCashOne>("RateUsForCashOne")->OnClose = [this] { isClosed = true; };
    map.Step(30);
  }
  void ChooseStar(const std::string& number) {
    map.Press("Stars/Star" + number);
    map.WaitForDialog("RateUsDialog");
  }
  bool isClosed = false;
  MapFixture map{{.LevelsWon = 4}};
};

TEST_F(RatingTest, PlayersWhoGiveNoneAreAskedAgain) {
  map.Press("Close");
  EXPECT_TRUE(isClosed);
  EXPECT_NE(LevelsWithRating(), "");
}

TEST_F(RatingTest, PlayersWhoGiveOneArentAskedAgain) {
  ChooseStar("4");
  EXPECT_TRUE(map.Part("Stars/Star4/Full").Active());
  EXPECT_FALSE(map.Part("Stars/Star5/Full").Active());
  EXPECT_EQ(map.Text("Message"), engine::Term("Dialog_RateUsDialog_Message"));
  EXPECT_FALSE(isClosed);
  map.Press("Rate");
  EXPECT_TRUE(isClosed);
  EXPECT_EQ(LevelsWithRating(), "");
}

TEST_F(RatingTest, FiveStarsLeadToTheStore) {
  ChooseStar("5");
  EXPECT_EQ(map.Text("Message"), engine::Term("Dialog_RateUsDialog_Store"))
      << "the player must be told that this opens the store";
}

}  // namespace
}  // namespace game
