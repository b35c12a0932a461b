// The dialogs around a level: before it, when the player has run out of moves, after a win and after a loss.
#include <gtest/gtest.h>

#include <algorithm>
#include <random>

#include "adverts/ad_mediation_agent.h"
#include "analytics/event_sender.h"
#include "analytics/statistics_manager.h"
#include "backend/network_helper.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/preference_keys.h"
#include "dialogs/buy_resources_dialog.h"
#include "dialogs/ego_dialog.h"
#include "dialogs/lost_dialog.h"
#include "dialogs/out_of_lives_dialog.h"
#include "dialogs/prelevel_dialog.h"
#include "dialogs/prelevel_dialog_booster.h"
#include "dialogs/win_dialog.h"
#include "engine/label.h"
#include "engine/preferences.h"
#include "engine/sprite.h"
#include "engine/texts.h"
#include "events/crown_rush_event_manager.h"
#include "play/booster_button.h"
#include "play/booster_manager.h"
#include "play/score_manager.h"
#include "play/tessary_top_panel.h"
#include "shell/constants.h"
#include "store/tessary_billing_helper.h"
#include "support/board_bench.h"
#include "support/dialog_hand.h"
#include "support/event_bench.h"
#include "support/expect_failures.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

constexpr int settled = 30;  // steps after which a dialog has opened
constexpr const char* board =
    "y y r r b b\n"
    "r r b b y y\n"
    "y y r r b b\n"
    "r r b b y y";

// A running level, with dialogs.
class LevelDialogsTest : public testing::Test {
 protected:
  void Play(int levelNo, int moves = 20) {
    dialogs.reset();
    bench.reset();
    bench = std::make_unique<BoardFixture>(
        BoardFixture::Setup{.Board = board, .Moves = moves, .Stars = {100, 200, 300}, .LevelNo = levelNo});
    dialogs = std::make_unique<DialogManager>();
    LifeStatusHelper::Instance()->Refill();
    TessarySceneManager::CurrentScene = Scenes::GamePlay;
  }
  void Own(InventoryItemType type, int amount) {
    InventoryHelper::Instance()->SetItemAmount(type, amount, false, false);
  }
  int Owned(InventoryItemType type) { return InventoryHelper::Instance()->GetItemAmount(type); }
  void HaveWon(int levels, int stars = 3) {
    for (int no = 1; no <= levels; ++no) LevelHelper::Instance()->SaveOrUpdateLevel(no, 1000, stars);
  }
  void HaveLives(int count) {
    while (LifeStatusHelper::Instance()->GetNumberOfLives() > count) LifeStatusHelper::Instance()->UseLife();
  }
  // Returns how many pieces of this kind are on the board.
  int Count(ItemType type) { return bench->Level().ItemCounts[size_t(Index(type))]; }

  std::unique_ptr<BoardFixture> bench;
  std::unique_ptr<DialogManager> dialogs;
  DialogDriver hand;
};

// --- After a win ---

TEST_F(LevelDialogsTest, AWinStoresStarsAndFillsTheStarChest) {
  const struct {
    const char* What;
    int LevelNo, Won, StarsBefore, InChest, Score;
    int Stored, InChestAfter;
    bool Moved;
  } cases[] = {
      {"first win", 5, 4, 3, 0, 300, 3, 3, true},
      {"better than before", 5, 5, 1, 0, 300, 1, 2, false},
      {"worse than before", 5, 5, 3, 0, 100, 3, 0, false},
      {"no star", 5, 4, 3, 0, 99, 0, 0, true},
      {"the very first level", 1, 0, 0, 0, 300, 3, 0, true},
      {"one star is missing in the chest", 5, 4, 3, 19, 300, 3, 22, true},
      {"the chest is full", 5, 4, 3, 20, 300, 3, 20, true},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.What);
    Play(c.LevelNo);
    HaveWon(c.Won, c.StarsBefore);
    Own(InventoryItemType::Stars, c.InChest);
    ScoreManager::RaiseSudden(c.Score);
    bench->Level().ShowWinDialog();
    EXPECT_EQ(LevelHelper::Instance()->GetLevelEntity(c.LevelNo).Stars, c.Stored);
    EXPECT_EQ(Owned(InventoryItemType::Stars), c.InChestAfter);
    EXPECT_EQ(LevelBuilder::LastLevel->MovedToNextLevel, c.Moved);
  }
}

TEST_F(LevelDialogsTest, LevelSixGivesTheFirstBoosters) {
  Play(6);
  HaveWon(5);
  bench->Level().ShowWinDialog();
  EXPECT_EQ(Owned(InventoryItemType::Rocket), 3);
  EXPECT_EQ(Owned(InventoryItemType::DiscoBall), 3);
}

TEST_F(LevelDialogsTest, RepeatedTapsLeaveAWonLevelOnlyOnce) {
  Play(1);
  int left = 0;
  UserIdHelper::Instance()->PushTagChanged.Subscribe(
      [&](std::string_view tag, const std::string&) { left += tag == Constants::PushLevelTag; });
  bench->Level().ShowWinDialog();
  auto* win = static_cast<WinDialog*>(dialogs->GetActiveDialog());
  hand.Step(settled);
  for (int i = 0; i < 5; ++i) win->ContinueButton();
  EXPECT_EQ(left, 1);
  EXPECT_EQ(LevelBuilder::OpenedAttempt->LevelNo, 2) << "the second level follows directly";
  EXPECT_EQ(LevelBuilder::OpenedAttempt->StartType, Attempt::Automatic);
}

// --- After a loss ---

TEST_F(LevelDialogsTest, RetryingWithoutALifeOffersLives) {
  Play(8);
  HaveWon(7);
  HaveLives(0);
  Own(InventoryItemType::Bomb, 2);
  Own(InventoryItemType::Coins, 100);
  bench->Level().Lose(false);
  hand.Step(settled);
  hand.Press("Bomb/Free");
  hand.Press("Retry");
  EXPECT_EQ(hand.Front(), "NoLivesLeftGamePlayDialog");
  hand.Step(settled);
  hand.Press("Close");
  EXPECT_EQ(hand.Front(), "LostDialog") << "the player must be able to choose again";
  hand.Step(settled);
  hand.Press("Retry");
  hand.Step(settled);
  hand.Press("Refill");
  EXPECT_EQ(hand.Front(), "LostDialog");
  EXPECT_EQ(Owned(InventoryItemType::Coins), 0);
  EXPECT_TRUE(OutOfLivesDialog::RefillStatus().empty());

  hand.Step(settled);
  hand.Press("Retry");
  EXPECT_EQ(hand.Front(), "GoalsBannerDialog") << "the level must restart in the same scene";
  hand.Step(60 * 4);
  EXPECT_EQ(LifeStatusHelper::Instance()->GetNumberOfLives(), 4);
  EXPECT_EQ(Owned(InventoryItemType::Bomb), 1);
  EXPECT_EQ(Count(ItemType::Bomb), 1);
}

TEST_F(LevelDialogsTest, GivingUpOpensTheLostDialogOnce) {
  struct Losses : IEventStatistics {
    int* Count;
    explicit Losses(int& count) : Count(&count) {}
    void OnLevelLose(Text, Text, Text, Text, Text, Text) override { ++*Count; }
  };
  int losses = 0;
  StatisticsManager::Register("test", std::make_unique<Losses>(losses));
  Play(8);
  dialogs->ShowDialog("QuitDialog");
  hand.Step(settled);
  hand.Press("Yes");
  EXPECT_EQ(bench->Level().Phase, LevelPhase::GivenUp);
  EXPECT_EQ(hand.Front(), "LostDialog");
  hand.Step(settled);
  auto* lost = static_cast<LostDialog*>(dialogs->GetActiveDialog());
  for (int i = 0; i < 5; ++i) lost->Close();
  lost->OnRetryClicked();
  EXPECT_EQ(losses, 1);
  StatisticsManager::Clear();
}

TEST_F(LevelDialogsTest, QuittingWarnsOfALostLifeOnlyIfTheLevelHasCostOne) {
  for (const bool hasTaken : {true, false}) {
    Play(8);
    bench->Level().Attempt.HasTakenLife = hasTaken;
    dialogs->ShowDialog("QuitDialog");
    EXPECT_EQ(hand.Text("Info"), engine::Term(hasTaken ? "Lose1Live" : "QuitText"));
  }
}

TEST_F(LevelDialogsTest, ALevelThatGetsStuckWhileThePlayerGivesUpIsLostOnce) {
  Play(8);
  dialogs->ShowDialog("QuitDialog");
  hand.Step(settled);
  bench->Level().LostLevelWithoutExtraMoves();
  hand.Press("Yes");
  hand.Step(settled);
  ASSERT_EQ(hand.Front(), "LostDialog");
  hand.Press("Retry");
  hand.Step(300);
  EXPECT_EQ(hand.Front(), "");
  EXPECT_EQ(bench->Level().Phase, LevelPhase::Playing);
}

// --- Out of moves ---

TEST_F(LevelDialogsTest, TheOfferOpensAfterTheLastMove) {
  Play(8, 1);
  bench->Tap(0, 0);
  hand.Step(60 * 5);
  EXPECT_EQ(hand.Front(), "EgoDialog1");
}

TEST_F(LevelDialogsTest, TheSixthOfferCostsAsMuchAsTheFifthAndPlacesSixPieces) {
  Play(8);
  Own(InventoryItemType::Coins, 1100);
  Level& level = bench->Level();
  auto* offer = dialogs->ShowDialog<EgoDialog>("EgoDialog5");
  offer->SetLevel(level, 6, true);
  hand.Step(100);
  const engine::Node& goals = *level.CurrentTopPanel->GoalLabelContainer;
  EXPECT_EQ(goals.Layer, engine::Layer::Dialogs) << "the goals must be in front of the dark overlay";
  EXPECT_EQ(hand.Text("Buy/Group/Price"), "500");
  const int moves = level.MovesLeft();
  for (int i = 0; i < 5; ++i) offer->OnBuyClicked();
  hand.Step(150);
  EXPECT_EQ(hand.Front(), "");
  EXPECT_EQ(goals.Layer, engine::Layer::UI);
  EXPECT_EQ(Owned(InventoryItemType::Coins), 600);
  EXPECT_EQ(level.MovesLeft(), moves + 5);
  for (const ItemType type : {ItemType::Rocket, ItemType::Bomb, ItemType::DiscoBall})
    EXPECT_EQ(Count(type), 2) << Name(type);
  bench->StepUntilSettled();
  EXPECT_EQ(bench->Holds(), "");
}

TEST_F(LevelDialogsTest, TheGoalsAreAboveTheOfferEvenInAWideWindow) {
  engine::Camera::SetScreen({1920, 1080});
  Play(8);
  dialogs->ShowDialog<EgoDialog>("EgoDialog5")->SetLevel(bench->Level(), 5, false);
  hand.Step(100);
  const auto edge = [](const engine::Node& node, int side) {
    return node.ToWorld({0, float(side) * node.Get<engine::Sprite>()->DrawnSize().y / 2, 0}).y;
  };
  EXPECT_LT(edge(hand.Part("Ribbon"), 1), edge(*bench->Level().CurrentTopPanel->GoalPanelReference, -1));
  engine::Camera::SetScreen({1080, 1920});
}

// The level already continues while the bought moves are still being added to the counter.
TEST_F(LevelDialogsTest, BoughtMovesFlyToTheirCounterAndCanBeUsedWhileItCountsUp) {
  Play(8, 1);
  Own(InventoryItemType::Coins, 100);
  bench->Tap(0, 0);
  hand.Step(60 * 5);
  hand.Press("Buy");
  const TessaryTopPanel& panel = *bench->Level().CurrentTopPanel;
  hand.Step(30);
  EXPECT_TRUE(panel.BoughtMoves->Host().Active());
  EXPECT_EQ(panel.BoughtMoves->Text(), "+5");
  EXPECT_EQ(panel.MovesLeftText->Text(), "0");
  while (bench->Level().MovesLeft() == 0) hand.Step();
  hand.Step(10);
  EXPECT_FALSE(panel.BoughtMoves->Host().Active());
  EXPECT_EQ(panel.MovesLeftText->Text(), "2");
  bench->Tap(4, 0);
  EXPECT_EQ(panel.MovesLeftText->Text(), "4");
  hand.Step(60);
  EXPECT_EQ(panel.MovesLeftText->Text(), "4");
}

TEST_F(LevelDialogsTest, TheOfferStaysWithoutEnoughCoinsAndDecliningItLosesTheLevel) {
  Play(8);
  Own(InventoryItemType::Coins, 99);
  dialogs->ShowDialog<EgoDialog>("EgoDialog1")->SetLevel(bench->Level(), 1, true);
  hand.Step(100);
  hand.Press("Buy");
  EXPECT_EQ(hand.Front(), "EgoDialog1");
  EXPECT_EQ(Owned(InventoryItemType::Coins), 99);
  hand.Press("Close");
  hand.Step(60);
  EXPECT_EQ(hand.Front(), "LostDialog");
}

TEST_F(LevelDialogsTest, ABoosterThatIsBoughtInALevelIsCountedAndSelected) {
  Play(30);
  Own(InventoryItemType::Coins, 5000);
  BoosterManager& boosters = *BoosterManager::Instance();
  boosters.ItemClicked(InventoryItemType::Hammer);
  hand.Step(settled);
  hand.Press("Buy");
  hand.Step(settled);
  EXPECT_EQ(hand.Front(), "");
  EXPECT_EQ(boosters.FindButton(InventoryItemType::Hammer)->Count->Text(),
            std::to_string(Owned(InventoryItemType::Hammer)));
  EXPECT_EQ(boosters.CurrentState(), BoosterManager::BoosterState::Selected);
}

// Buying coins has to work during a level, too, because that is when players pay. Afterwards, the dialog for
// their original purchase returns.
TEST_F(LevelDialogsTest, WithoutEnoughCoinsThePlayerBuysSomeAndContinues) {
  const struct {
    const char *Dialog, *Button;
    int Price;
  } cases[] = {{"EgoDialog1", "Buy", 100},
               {"BuyResourcesDialog", "Buy", 400},
               {"NoLivesLeftGamePlayDialog", "Refill", 100}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.Dialog);
    const TessaryBillingHelper store;
    Play(8);
    BillingFacade::Simulated = true;
    NetworkHelper::Connected = true;
    Own(InventoryItemType::Coins, 30);
    HaveLives(0);
    auto* dialog = dialogs->ShowDialog(c.Dialog);
    if (auto* offer = dynamic_cast<EgoDialog*>(dialog)) offer->SetLevel(bench->Level(), 1, false);
    if (auto* sale = dynamic_cast<BuyResourcesDialog*>(dialog))
      sale->SetResourceItem(InventoryItemType::Hammer, {c.Price, 3}, {});
    hand.Step(100);
    hand.Press(c.Button);
    hand.Step(100);
    ASSERT_EQ(hand.Front(), "BuyCoinsBundleDialog");
    hand.Press("Offers/List/Rows/bundle/Price");
    hand.Step(60 * 9);
    hand.Press("Success/Button");
    hand.Step(100);
    ASSERT_EQ(hand.Front(), c.Dialog);
    EXPECT_EQ(BoosterManager::Instance()->FindButton(InventoryItemType::Anvil)->Count->Text(), "1")
        << "the bundle contains an anvil";
    const int coins = Owned(InventoryItemType::Coins);
    EXPECT_GE(coins, c.Price);
    hand.Press(c.Button);
    hand.Step(100);
    EXPECT_EQ(hand.Front(), "");
    EXPECT_EQ(Owned(InventoryItemType::Coins), coins - c.Price);
  }
  engine::ResetPerRun();
}

// The player has run out of moves while a crown is at stake.
struct CrownAtStakeTest : LevelDialogsTest {
  void ShowOffer(int coins) {
    _events.reset();
    Play(30);
    HaveWon(29);
    Own(InventoryItemType::Coins, coins);
    _events = std::make_unique<GeneralEventManager>();
    EventDataHelper::Instance()->UpdateEventsFromBackend(
        {support::EventFixture::Event(12, GeneralEventManager::CROWN_RUSH)});
    GeneralEventManager::CrownRush()->LevelWin();
    dialogs->ShowDialog<EgoDialog>("EgoDialog1")->SetLevel(bench->Level(), 1, false);
  }

 private:
  std::unique_ptr<GeneralEventManager> _events;
};

// If players keep tapping after the last move, they must not buy anything, or give up anything that they
// haven't read about.
TEST_F(CrownAtStakeTest, FastTapsNeitherBuyMovesNorGiveUpCrowns) {
  for (const char* button : {"Buy", "Close"}) {
    SCOPED_TRACE(button);
    ShowOffer(100);
    const auto tapForASecond = [&](const char* what) {
      for (int i = 0; i < 6; ++i, hand.Step(8)) hand.Tap(engine::Vec2(hand.Part(what).WorldPosition()));
    };
    tapForASecond(button);
    EXPECT_FALSE(hand.Part("Crowns").Active());
    EXPECT_EQ(Owned(InventoryItemType::Coins), 100);
    hand.Press("Close");
    tapForASecond("Close");
    EXPECT_TRUE(hand.Part("Crowns").Active());
    EXPECT_EQ(hand.Front(), "EgoDialog1") << "the player must have time to read the warning";
    hand.Press("Close");
    hand.Step(60);
    EXPECT_EQ(hand.Front(), "LostDialog");
  }
}

TEST_F(CrownAtStakeTest, TheWarningIsCompleteWhenTheOfferReturns) {
  ShowOffer(30);
  hand.Step(100);
  hand.Press("Close");
  hand.Step(20);  // the warning is still sliding in
  dialogs->ShowDialog("NoConnectionDialog");
  hand.Step(100);
  dialogs->CloseCurrentDialog();
  hand.Step(100);
  ASSERT_EQ(hand.Front(), "EgoDialog1");
  EXPECT_NEAR(hand.Part("Crowns").WorldPosition().x, 0, 0.1f);
  EXPECT_FLOAT_EQ(hand.Part("Crowns/Speech").Scale().x, 1);
  EXPECT_FALSE(hand.Part("Offer").Active()) << "a wider window would show the offer again";
}

TEST_F(CrownAtStakeTest, PayingCancelsTheWarning) {
  ShowOffer(100);
  hand.Step(100);
  const engine::Node& warning = hand.Part("Crowns");
  const float outside = warning.Position().x;
  hand.Press("Close");
  hand.Step(10);
  hand.Press("Buy");
  EXPECT_FLOAT_EQ(warning.Position().x, outside);
}

TEST_F(CrownAtStakeTest, MovesBoughtAfterTheWarningStartOnTheScreen) {
  ShowOffer(100);
  hand.Step(100);
  hand.Press("Close");
  hand.Step(150);
  hand.Press("Buy");
  const engine::Node& moves = bench->Level().CurrentTopPanel->BoughtMoves->Host();
  ASSERT_TRUE(moves.Active());
  EXPECT_NEAR(moves.WorldPosition().x, 0, 3);
}

TEST_F(LevelDialogsTest, SomeFirstOffersAreFreeInAnABTest) {
  Play(8);
  SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
  properties.UpdateOrCreateValueByKey(KeyAbFreeEgo, "1");
  const struct {
    int Interval, Counter;
    bool Free;
    int CounterAfter;
  } cases[] = {{20, 0, true, 0}, {20, 1, false, 2}, {20, 20, true, 20},
               {-1, 7, true, 7}, {0, 0, true, 0},   {0, 1, false, 2}};
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::Message() << c.Interval << " " << c.Counter);
    properties.UpdateOrCreateValueByKey(KeyAbFreeEgoInterval, std::to_string(c.Interval));
    engine::Preferences::Current().SetInt(PreferenceKeys::EGO_COUNTER, c.Counter);
    dialogs->ShowDialog<EgoDialog>("EgoDialog1")->SetLevel(bench->Level(), 1, true);
    EXPECT_EQ(hand.Part("Free").ActiveSelf(), c.Free);
    EXPECT_EQ(engine::Preferences::Current().GetInt(PreferenceKeys::EGO_COUNTER), c.CounterAfter);
  }
}

TEST_F(LevelDialogsTest, AVideoIsNotReportedAsAFreeOffer) {
  for (const bool watches : {true, false}) {
    Play(8);
    SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyAbFreeEgo, "1");
    AdMediationAgent::Simulated = true;
    AdMediationAgent::InitSDK();
    auto* offer = dialogs->ShowDialog<EgoDialog>("EgoDialog1");
    offer->SetLevel(bench->Level(), 1, true);
    if (watches)
      offer->OnRewardVideoClick();
    else
      offer->OnFreeClicked();
    hand.Step(300);
    EventSender::Dispose();
    const auto told = EventSender::CachedEvents();
    EXPECT_EQ(std::ranges::count(told, "EGO-1-FREE", &EventSender::CachedEvent::st2), !watches);
  }
}

TEST_F(LevelDialogsTest, AnABTestCanChangeTheNumberOfMoves) {
  Play(8);
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyAbMoveCount, "7");
  dialogs->ShowDialog<EgoDialog>("EgoDialog1")->SetLevel(bench->Level(), 1, true);
  EXPECT_EQ(hand.Text("Offer/Moves/Count"), "+7");
  EXPECT_NE(hand.Text("Offer/Info").find(">7<"), std::string::npos);
  const int moves = bench->Level().MovesLeft();
  static_cast<EgoDialog*>(dialogs->GetActiveDialog())->OnFreeClicked();
  hand.Step(100);
  EXPECT_EQ(bench->Level().MovesLeft(), moves + 7);
}

// The number of moves in the A/B test may be invalid, or change while the offer is open.
TEST_F(LevelDialogsTest, AnOfferGivesWhatItShows) {
  const struct {
    const char* Moves;
    int Given;
  } cases[] = {{"-5", 5}, {"1000000", 5}, {"99", 99}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.Moves);
    Play(8);
    SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyAbMoveCount, c.Moves);
    dialogs->ShowDialog<EgoDialog>("EgoDialog1")->SetLevel(bench->Level(), 1, true);
    EXPECT_NE(hand.Text("Offer/Moves/Count").find(std::to_string(c.Given)), std::string::npos);
    SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyAbMoveCount, "8");
    const int moves = bench->Level().MovesLeft();
    static_cast<EgoDialog*>(dialogs->GetActiveDialog())->OnFreeClicked();
    hand.Step(100);
    EXPECT_EQ(bench->Level().MovesLeft(), moves + c.Given);
  }
}

// --- Before a level ---

TEST_F(LevelDialogsTest, SpecialItemsAreChosenBeforeALevel) {
  Play(30);
  TessarySceneManager::CurrentScene = Scenes::Map;
  HaveWon(5);
  const auto open = [&] {
    dialogs->ShowDialog<PrelevelDialog>("PrelevelDialog")->SetContent({.LevelNo = 9});
    hand.Step(settled);
  };
  open();
  EXPECT_FALSE(hand.Part("Rocket/Free").Active()) << "locked until level 6 is won";
  hand.Press("Close");

  HaveWon(6);
  Own(InventoryItemType::Rocket, 1);
  Own(InventoryItemType::DiscoBall, 2);
  Own(InventoryItemType::Coins, 150);
  open();
  hand.Press("Bomb/Free");  // the player has none, so some are offered for sale
  EXPECT_EQ(hand.Front(), "BuyResourcesDialog");
  hand.Step(settled);
  ::support::ExpectFailures(1);
  DatabaseManager::Instance()->ExecuteQuery("pragma query_only = 1");  // as on a full disk
  hand.Press("Buy");
  EXPECT_EQ(hand.Front(), "BuyResourcesDialog");
  DatabaseManager::Instance()->ExecuteQuery("pragma query_only = 0");
  hand.Press("Buy");
  EXPECT_EQ(hand.Front(), "PrelevelDialog");
  hand.Step(settled);
  hand.Press("DiscoBall/Free");
  hand.Press("Rocket/Free");
  hand.Press("Rocket/Free");
  static_cast<PrelevelDialog*>(dialogs->GetActiveDialog())->OnPlayClick();
  EXPECT_EQ(LevelBuilder::OpenedAttempt->SpecialItems, (std::vector{ItemType::Bomb, ItemType::DiscoBall}));
  EXPECT_EQ(LevelBuilder::OpenedAttempt->LevelNo, 9);
}

TEST_F(LevelDialogsTest, WithoutALifeNoLevelBegins) {
  Play(30);
  TessarySceneManager::CurrentScene = Scenes::Map;
  HaveLives(0);
  dialogs->ShowDialog<PrelevelDialog>("PrelevelDialog")->SetContent({.LevelNo = 9});
  hand.Step(settled);
  hand.Press("Play");
  EXPECT_EQ(hand.Front(), "NoLivesLeftMapDialog");
  hand.Step(settled);
  hand.Press("Close");
  EXPECT_EQ(hand.Front(), "PrelevelDialog");
  hand.Step(settled);
  hand.Press("Close");
  EXPECT_EQ(*PrelevelDialog::ChosenLevel, -1);
  EXPECT_EQ(LevelBuilder::OpenedAttempt->LevelNo, 30);
}

// --- All dialogs ---

TEST_F(LevelDialogsTest, TheBoardStaysPlayableAfterAThousandRandomTaps) {
  Play(8);
  HaveWon(7);
  Own(InventoryItemType::Coins, 100000);
  Own(InventoryItemType::Bomb, 3);
  std::mt19937 chance(5);
  const auto below = [&](int end) { return int(chance() % unsigned(end)); };
  const std::function<void()> openers[] = {
      [&] { dialogs->ShowDialog("QuitDialog"); },
      [&] { dialogs->ShowDialog("SettingsDialog"); },
      [&] { dialogs->ShowDialog<PrelevelDialog>("PrelevelDialog")->SetContent({.LevelNo = 8}); },
      [&] { dialogs->ShowDialog<EgoDialog>("EgoDialog5")->SetLevel(bench->Level(), 5, true); },
      [&] { bench->Level().Lose(false); },
      [&] { OutOfLivesDialog::CreateAndShowOutOfLivesDialog(OutOfLivesDialog::Play); },
  };
  for (int i = 0; i < 1000; ++i) {
    if (!LevelBuilder::ActiveLevel()) Play(8);
    if (hand.Front().empty() || below(40) == 0) openers[below(int(std::size(openers)))]();
    if (below(20) == 0) engine::Input::Instance().ReportBack();
    hand.Tap({float(below(80)) / 10 - 4, float(below(120)) / 10 - 6});
    hand.Step(below(12));
  }
  dialogs->ClearAll(true);
  LevelBuilder::Instance()->RetryLevel();
  hand.Step(60 * 5);
  EXPECT_EQ(hand.Front(), "");
  bench->StepUntilSettled();
  EXPECT_EQ(bench->Holds(), "");
  const int moves = bench->MovesLeft();
  bench->Tap(0, 0);
  EXPECT_EQ(bench->MovesLeft(), moves - 1);
}

}  // namespace
}  // namespace game
