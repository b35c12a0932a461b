// The dialogs around a level: before it, when the player has run out of moves, after a win and after a loss.
#include <gtest/gtest.h>

#include <algorithm>
#include <random>

#include "adverts/ad_mediation_agent.h"
#include "analytics/event_sender.h"
#include "analytics/statistics_manager.h"
#include "app/game_run.h"
#include "backend/network_helper.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/level_outcome.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/preference_keys.h"
#include "dialogs/buy_resources_dialog.h"
#include "dialogs/ego_dialog.h"
#include "dialogs/lost_dialog.h"
#include "dialogs/out_of_lives_dialog.h"
#include "dialogs/prelevel_dialog.h"
#include "dialogs/prelevel_dialog_booster.h"
#include "dialogs/prelevel_tutorial.h"
#include "dialogs/quit_dialog.h"
#include "dialogs/star_slider.h"
#include "dialogs/win_dialog.h"
#include "engine/application.h"
#include "engine/label.h"
#include "engine/mesh.h"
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
#include "support/board_fixture.h"
#include "support/dialog_driver.h"
#include "support/event_fixture.h"
#include "support/expect_failures.h"
#include "support/temporary_folder.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

constexpr int OpeningSteps = 30;  // steps after which a dialog has opened
constexpr int OfferSteps = 100;   // steps after which an offer of extra moves has opened or closed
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
  void Win() { bench->Level().ShowWinDialog(false); }
  // Offers extra moves. `offerNo`: number of the offer in this level, counted from 1.
  EgoDialog& OfferMoves(int offerNo = 1) {
    const std::string name = "EgoDialog" + std::to_string(std::min(offerNo, 5));
    auto* offer = dialogs->ShowDialog<EgoDialog>(name);
    offer->SetLevel(bench->Level(), offerNo, true);
    return *offer;
  }
  void SetAmount(InventoryItemType type, int amount) {
    InventoryHelper::Instance()->SetItemAmount(type, amount, false, false);
  }
  int CountOwned(InventoryItemType type) { return InventoryHelper::Instance()->GetItemAmount(type); }
  void SetLevelsWon(int levels, int stars = 3) {
    for (int no = 1; no <= levels; ++no) LevelHelper::Instance()->SaveOrUpdateLevel(no, 1000, stars);
  }
  void SetLives(int count) {
    while (LifeStatusHelper::Instance()->GetNumberOfLives() > count) LifeStatusHelper::Instance()->UseLife();
  }
  // Returns how many special items of this type the level has created so far.
  int Count(ItemType type) { return bench->Level().ItemCounts[size_t(Index(type))]; }

  std::unique_ptr<BoardFixture> bench;
  std::unique_ptr<DialogManager> dialogs;
  DialogDriver driver;
};

// --- After a win ---

// Each 100 points bring a star. A chest with 20 stars is full, and gets no more.
TEST_F(LevelDialogsTest, AWinStoresStarsAndFillsTheStarChest) {
  const struct {
    const char* Description;
    int LevelNo;
    int Won, StarsBefore;      // number of levels won before, and the stars of each
    int InChest, Score;        // stars in the chest before the win, and points won
    int Stored, InChestAfter;  // stars of the level and in the chest after the win
    bool Moved;                // whether the next level was unlocked
  } cases[] = {
      {"first win", 5, 4, 3, 0, 300, 3, 3, true},
      {"better than before", 5, 5, 1, 0, 300, 1, 2, false},
      {"worse than before", 5, 5, 3, 0, 100, 3, 0, false},
      {"no star", 5, 4, 3, 0, 99, 0, 0, true},
      {"the very first level", 1, 0, 0, 0, 300, 3, 0, true},
      {"one star is missing from the chest", 5, 4, 3, 19, 300, 3, 22, true},
      {"the chest is full", 5, 4, 3, 20, 300, 3, 20, true},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.Description);
    Play(c.LevelNo);
    SetLevelsWon(c.Won, c.StarsBefore);
    SetAmount(InventoryItemType::Stars, c.InChest);
    ScoreManager::RaiseSudden(c.Score);
    Win();
    EXPECT_EQ(LevelHelper::Instance()->GetLevelEntity(c.LevelNo).Stars, c.Stored);
    EXPECT_EQ(CountOwned(InventoryItemType::Stars), c.InChestAfter);
    EXPECT_EQ(LevelBuilder::LastLevel->MovedToNextLevel, c.Moved);
  }
}

TEST(StarSliderTest, TheShineStaysWithinTheStar) {
  engine::Loop loop;
  engine::Node& star = engine::Node::Make("star");
  const engine::Mesh& shine = star.Add<engine::Mesh>();
  star.Add<StarSlider>().Play(1);
  float farthest = 0;
  for (int i = 0; i < 90; ++i) {
    loop.Step();
    for (const auto& point : shine.Points) farthest = std::max(farthest, engine::Length(point.Place));
  }
  EXPECT_GT(farthest, 0);
  EXPECT_LT(farthest, 0.5f);
}

TEST_F(LevelDialogsTest, LevelSixGivesTheFirstBoosters) {
  Play(6);
  SetLevelsWon(5);
  Win();
  EXPECT_EQ(CountOwned(InventoryItemType::Rocket), 3);
  EXPECT_EQ(CountOwned(InventoryItemType::DiscoBall), 3);
}

TEST_F(LevelDialogsTest, RepeatedTapsLeaveAWonLevelOnlyOnce) {
  Play(1);
  int left = 0;
  UserIdHelper::Instance()->PushTagChanged.Subscribe(
      [&](std::string_view tag, const std::string&) { left += tag == Constants::PushLevelTag; });
  Win();
  auto* win = static_cast<WinDialog*>(dialogs->GetActiveDialog());
  driver.Step(OpeningSteps);
  for (int i = 0; i < 5; ++i) win->ContinueButton();
  EXPECT_EQ(left, 1);
  EXPECT_EQ(LevelBuilder::OpenedAttempt->LevelNo, 2) << "the second level follows directly";
  EXPECT_EQ(LevelBuilder::OpenedAttempt->StartType, Attempt::Automatic);
}

// --- After a loss ---

TEST_F(LevelDialogsTest, RetryingWithoutALifeOffersLives) {
  Play(8);
  SetLevelsWon(7);
  SetLives(0);
  SetAmount(InventoryItemType::Bomb, 2);
  SetAmount(InventoryItemType::Coins, 100);
  bench->Level().Lose(false);
  driver.Step(OpeningSteps);
  driver.Press("Bomb/Free");
  driver.Press("Retry");
  EXPECT_EQ(driver.Front(), "NoLivesLeftGamePlayDialog");
  driver.Step(OpeningSteps);
  driver.Press("Close");
  EXPECT_EQ(driver.Front(), "LostDialog") << "the player must be able to choose again";
  driver.Step(OpeningSteps);
  driver.Press("Retry");
  driver.Step(OpeningSteps);
  driver.Press("Refill");
  EXPECT_EQ(driver.Front(), "LostDialog");
  EXPECT_EQ(CountOwned(InventoryItemType::Coins), 0);
  EXPECT_TRUE(OutOfLivesDialog::RefillStatus().empty());

  driver.Step(OpeningSteps);
  driver.Press("Retry");
  EXPECT_EQ(driver.Front(), "GoalsBannerDialog") << "the level must restart in the same scene";
  driver.Step(60 * 4);  // until the new attempt has started
  EXPECT_EQ(LifeStatusHelper::Instance()->GetNumberOfLives(), 4);
  EXPECT_EQ(CountOwned(InventoryItemType::Bomb), 1);
  EXPECT_EQ(Count(ItemType::Bomb), 1) << "the chosen bomb must be on the board";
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
  driver.Step(OpeningSteps);
  driver.Press("Yes");
  EXPECT_EQ(bench->Level().Phase(), LevelPhase::GivenUp);
  EXPECT_EQ(driver.Front(), "LostDialog");
  driver.Step(OpeningSteps);
  auto* lost = static_cast<LostDialog*>(dialogs->GetActiveDialog());
  for (int i = 0; i < 5; ++i) lost->Close();
  lost->OnRetryClicked();
  EXPECT_EQ(losses, 1);
  StatisticsManager::Clear();
}

TEST_F(LevelDialogsTest, RetriesAndUsedItemsAreReported) {
  static std::string reports;
  struct Recorder : IEventStatistics {
    void OnLevelEnter(Text, Text level, Text type) override {
      constexpr const char* types[] = {"entered", "restarted after running out of moves", "restarted",
                                       "closed"};
      reports += "level " + level + " " + types[std::stoi(type)] + ", ";
    }
    void OnUseTool(Text, Text, Text tool, Text) override { reports += tool + ", "; }
  };
  reports.clear();
  StatisticsManager::Register("test", std::make_unique<Recorder>());
  Play(8);
  SetLevelsWon(7);
  for (const InventoryItemType type : {InventoryItemType::Bomb, InventoryItemType::Dice}) SetAmount(type, 1);
  for (const int offers : {0, 1}) {  // extra moves are offered after running out of moves
    bench->Level().EgoDialogIndex = offers;
    bench->Level().Lose(false);
    driver.Step(OpeningSteps);
    if (offers == 0) driver.Press("Bomb/Free");
    driver.Press("Retry");
    driver.Step(60 * 5);  // until the new attempt has started
  }
  BoosterManager::Instance()->ItemClicked(InventoryItemType::Dice);
  bench->Tap(0, 0);
  engine::Loop::Instance()->Quit();
  EXPECT_EQ(reports,
            "level 8 restarted, Bomb, level 8 restarted after running out of moves, Dice, level 8 closed, ");
  StatisticsManager::Clear();
}

TEST_F(LevelDialogsTest, QuittingWarnsOfALostLifeOnlyIfTheLevelHasCostOne) {
  for (const bool hasTaken : {true, false}) {
    Play(8);
    bench->Level().Attempt.HasTakenLife = hasTaken;
    dialogs->ShowDialog("QuitDialog");
    EXPECT_EQ(driver.Text("Info"), engine::Term(hasTaken ? "Lose1Live" : "QuitText"));
  }
}

TEST(QuitDialogTest, EndsTheGameOnTheMap) {
  const ::support::TemporaryFolder folder;
  engine::Application application({.HasScreen = false, .DataFolder = folder.Path(), .TimeLimit = 5});
  GameRun run;
  TessarySceneManager::CurrentScene = Scenes::Map;
  run.Dialogs.ShowDialog<QuitDialog>("QuitDialog")->YesClicked();
  application.Run();
  EXPECT_LT(engine::Loop::Instance()->FrameNumber(), 60u);
}

TEST_F(LevelDialogsTest, ALevelThatGetsStuckWhileThePlayerGivesUpIsLostOnce) {
  Play(8);
  dialogs->ShowDialog("QuitDialog");
  driver.Step(OpeningSteps);
  bench->Level().LostLevelWithoutExtraMoves();
  driver.Press("Yes");
  driver.Step(OpeningSteps);
  ASSERT_EQ(driver.Front(), "LostDialog");
  driver.Press("Retry");
  driver.Step(300);
  EXPECT_EQ(driver.Front(), "");
  EXPECT_EQ(bench->Level().Phase(), LevelPhase::Playing);
}

// --- Out of moves ---

TEST_F(LevelDialogsTest, TheOfferOpensAfterTheLastMove) {
  Play(8, 1);
  bench->Tap(0, 0);
  driver.WaitForDialog("EgoDialog1");
}

TEST_F(LevelDialogsTest, TheSixthOfferCostsAsMuchAsTheFifthAndPlacesSixPieces) {
  Play(8);
  constexpr int coins = 1100, price = 500;
  SetAmount(InventoryItemType::Coins, coins);
  Level& level = bench->Level();
  EgoDialog& offer = OfferMoves(6);
  driver.Step(OfferSteps);
  const engine::Node& goals = *level.CurrentTopPanel->GoalLabelContainer;
  EXPECT_EQ(goals.Layer, engine::Layer::Dialogs) << "the goals must be in front of the dark overlay";
  EXPECT_EQ(driver.Text("Buy/Group/Price"), std::to_string(price));
  const int moves = level.MovesLeft();
  for (int i = 0; i < 5; ++i) offer.OnBuyClicked();
  driver.Step(150);  // until the pieces have been placed
  EXPECT_EQ(driver.Front(), "");
  EXPECT_EQ(goals.Layer, engine::Layer::UI);
  EXPECT_EQ(CountOwned(InventoryItemType::Coins), coins - price) << "repeated taps must not pay again";
  EXPECT_EQ(level.MovesLeft(), moves + 5);
  for (const ItemType type : {ItemType::Rocket, ItemType::Bomb, ItemType::DiscoBall})
    EXPECT_EQ(Count(type), 2) << Name(type);
  bench->StepUntilSettled();
  EXPECT_EQ(bench->ActiveHolds(), "");
}

TEST_F(LevelDialogsTest, TheGoalsAreAboveTheOfferEvenInAWideWindow) {
  engine::Camera::SetWindowSize({1920, 1080});
  Play(8);
  OfferMoves(5);
  driver.Step(OfferSteps);
  const auto edge = [](const engine::Node& node, int side) {
    return node.ToWorld({0, float(side) * node.Get<engine::Sprite>()->DrawnSize().y / 2, 0}).y;
  };
  EXPECT_LT(edge(driver.Part("Ribbon"), 1), edge(*bench->Level().CurrentTopPanel->GoalPanelReference, -1));
  engine::Camera::SetWindowSize({1080, 1920});
}

// The player can already make a move while the counter is still counting up to the number of bought moves.
TEST_F(LevelDialogsTest, BoughtMovesFlyToTheirCounterAndCanBeUsedWhileItCountsUp) {
  Play(8, 1);
  SetAmount(InventoryItemType::Coins, 100);
  bench->Tap(0, 0);
  driver.WaitForDialog("EgoDialog1");
  driver.Step(OfferSteps);
  driver.Press("Buy");
  const TessaryTopPanel& panel = *bench->Level().CurrentTopPanel;
  driver.Step(30);
  EXPECT_TRUE(panel.BoughtMoves->Host().Active());
  EXPECT_EQ(panel.BoughtMoves->Text(), "+5");
  EXPECT_EQ(panel.MovesLeftText->Text(), "0");
  ASSERT_TRUE(driver.StepUntil([this] { return bench->Level().MovesLeft() == 5; }));
  driver.Step(10);
  EXPECT_FALSE(panel.BoughtMoves->Host().Active());
  EXPECT_EQ(panel.MovesLeftText->Text(), "2") << "the counter is still counting up to 5";
  bench->Tap(4, 0);
  EXPECT_EQ(panel.MovesLeftText->Text(), "4") << "a move must end the counting";
  driver.Step(60);
  EXPECT_EQ(panel.MovesLeftText->Text(), "4");
}

TEST_F(LevelDialogsTest, TheOfferStaysWithoutEnoughCoinsAndDecliningItLosesTheLevel) {
  Play(8);
  SetAmount(InventoryItemType::Coins, 99);  // the first offer costs 100
  OfferMoves();
  driver.Step(OfferSteps);
  driver.Press("Buy");
  EXPECT_EQ(driver.Front(), "EgoDialog1");
  EXPECT_EQ(CountOwned(InventoryItemType::Coins), 99);
  driver.Press("Close");
  driver.WaitForDialog("LostDialog");
}

TEST_F(LevelDialogsTest, ABoosterThatIsBoughtInALevelIsCountedAndSelected) {
  Play(30);
  SetAmount(InventoryItemType::Coins, 5000);
  BoosterManager& boosters = *BoosterManager::Instance();
  boosters.ItemClicked(InventoryItemType::Hammer);
  driver.Step(OpeningSteps);
  driver.Press("Buy");
  driver.Step(OpeningSteps);
  EXPECT_EQ(driver.Front(), "");
  EXPECT_EQ(boosters.FindButton(InventoryItemType::Hammer)->Count->Text(),
            std::to_string(CountOwned(InventoryItemType::Hammer)));
  EXPECT_EQ(boosters.CurrentState(), BoosterManager::BoosterState::Selected);
}

// If the player can't afford what a dialog offers, another dialog sells them coins. After that, the first
// dialog reappears.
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
    SetAmount(InventoryItemType::Coins, 30);
    SetLives(0);
    auto* dialog = dialogs->ShowDialog(c.Dialog);
    if (auto* offer = dynamic_cast<EgoDialog*>(dialog)) offer->SetLevel(bench->Level(), 1, false);
    if (auto* sale = dynamic_cast<BuyResourcesDialog*>(dialog))
      sale->SetResourceItem(InventoryItemType::Hammer, {.CostInCoins = c.Price, .Count = 3}, {});
    driver.Step(OfferSteps);
    driver.Press(c.Button);
    driver.WaitForDialog("BuyCoinsBundleDialog");
    driver.Step(OfferSteps);
    driver.Press("Offers/List/Rows/bundle/Price");
    driver.Step(60 * 9);  // until the bundle has been paid and opened
    driver.Press("Success/Button");
    driver.WaitForDialog(c.Dialog);
    driver.Step(OfferSteps);
    EXPECT_EQ(BoosterManager::Instance()->FindButton(InventoryItemType::Anvil)->Count->Text(), "1")
        << "the bundle contains an anvil";
    const int coins = CountOwned(InventoryItemType::Coins);
    EXPECT_GE(coins, c.Price);
    driver.Press(c.Button);
    driver.Step(OfferSteps);
    EXPECT_EQ(driver.Front(), "");
    EXPECT_EQ(CountOwned(InventoryItemType::Coins), coins - c.Price);
  }
  engine::ResetPerRun();
}

// The player has run out of moves while a crown is at stake.
struct CrownAtStakeTest : LevelDialogsTest {
  void ShowOffer(int coins) {
    _events.reset();
    Play(30);
    SetLevelsWon(29);
    SetAmount(InventoryItemType::Coins, coins);
    _events = std::make_unique<GeneralEventManager>();
    EventDataHelper::Instance()->UpdateEventsFromBackend(
        {support::EventFixture::Event(12, GeneralEventManager::CROWN_RUSH)});
    GeneralEventManager::CrownRush()->LevelWin();
    OfferMoves();
  }

 private:
  std::unique_ptr<GeneralEventManager> _events;
};

TEST_F(CrownAtStakeTest, EachCrownBringsTwoPiecesIntoTheNextLevel) {
  ShowOffer(0);
  dialogs->ClearAll(true);
  LevelBuilder::Instance()->RetryLevel({});
  driver.Step(200);
  EXPECT_EQ(Count(ItemType::Rocket), 1);
  EXPECT_EQ(Count(ItemType::Bomb), 1);
}

// Players who keep tapping after the last move must not accidentally buy moves or give up crowns.
TEST_F(CrownAtStakeTest, FastTapsNeitherBuyMovesNorGiveUpCrowns) {
  for (const char* button : {"Buy", "Close"}) {
    SCOPED_TRACE(button);
    ShowOffer(100);
    const auto tapForASecond = [&](const char* part) {
      for (int i = 0; i < 6; ++i, driver.Step(8)) driver.Tap(engine::Vec2(driver.Part(part).WorldPosition()));
    };
    tapForASecond(button);
    EXPECT_FALSE(driver.Part("Crowns").Active());
    EXPECT_EQ(CountOwned(InventoryItemType::Coins), 100);
    driver.Press("Close");
    tapForASecond("Close");
    EXPECT_TRUE(driver.Part("Crowns").Active());
    EXPECT_EQ(driver.Front(), "EgoDialog1") << "the player must have time to read the warning";
    driver.Press("Close");
    driver.WaitForDialog("LostDialog");
  }
}

TEST_F(CrownAtStakeTest, LeavingTheLevelWarnsOfLosingTheCrown) {
  ShowOffer(0);
  dialogs->ClearAll(true);
  dialogs->ShowDialog("QuitDialog");
  EXPECT_EQ(driver.Part("Crowns/Won").Get<engine::Sprite>()->Picture.Name(), "ui/level_crowns_1");
  EXPECT_TRUE(driver.Part("Crowns/Message").Active());
  EXPECT_FALSE(driver.Part("Info").Get<engine::Label>()->Enabled()) << "the two texts would overlap";
}

TEST_F(CrownAtStakeTest, TheWarningIsCompleteWhenTheOfferReturns) {
  ShowOffer(30);
  driver.Step(OfferSteps);
  driver.Press("Close");
  driver.Step(20);  // the warning is still sliding in
  dialogs->ShowDialog("NoConnectionDialog");
  driver.Step(OfferSteps);
  dialogs->CloseCurrentDialog();
  driver.Step(OfferSteps);
  ASSERT_EQ(driver.Front(), "EgoDialog1");
  EXPECT_NEAR(driver.Part("Crowns").WorldPosition().x, 0, 0.1f);
  EXPECT_FLOAT_EQ(driver.Part("Crowns/Speech").Scale().x, 1);
  EXPECT_FALSE(driver.Part("Offer").Active()) << "a wider window would show the offer again";
}

TEST_F(CrownAtStakeTest, PayingCancelsTheWarning) {
  ShowOffer(100);
  driver.Step(OfferSteps);
  const engine::Node& warning = driver.Part("Crowns");
  const float outside = warning.Position().x;
  driver.Press("Close");
  driver.Step(10);  // the warning is still sliding in
  driver.Press("Buy");
  EXPECT_FLOAT_EQ(warning.Position().x, outside);
}

TEST_F(CrownAtStakeTest, MovesBoughtAfterTheWarningStartOnTheScreen) {
  ShowOffer(100);
  driver.Step(OfferSteps);
  driver.Press("Close");
  driver.Step(150);  // until the warning is complete
  driver.Press("Buy");
  const engine::Node& moves = bench->Level().CurrentTopPanel->BoughtMoves->Host();
  ASSERT_TRUE(moves.Active());
  EXPECT_NEAR(moves.WorldPosition().x, 0, 3) << "the moves must not start beside the screen";
}

// One in `Interval` offers is free. `Counter` counts the offers since the player last accepted a free one. It
// is 0 if they never have.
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
    SCOPED_TRACE(testing::Message() << "interval " << c.Interval << ", counter " << c.Counter);
    properties.UpdateOrCreateValueByKey(KeyAbFreeEgoInterval, std::to_string(c.Interval));
    engine::Preferences::Current().SetInt(PreferenceKeys::EGO_COUNTER, c.Counter);
    OfferMoves();
    EXPECT_EQ(driver.Part("Free").ActiveSelf(), c.Free);
    EXPECT_EQ(engine::Preferences::Current().GetInt(PreferenceKeys::EGO_COUNTER), c.CounterAfter);
  }
}

TEST_F(LevelDialogsTest, AVideoIsNotReportedAsAFreeOffer) {
  for (const bool watches : {true, false}) {
    Play(8);
    SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyAbFreeEgo, "1");
    AdMediationAgent::Simulated = true;
    AdMediationAgent::InitSDK();
    EgoDialog& offer = OfferMoves();
    if (watches)
      offer.OnRewardVideoClick();
    else
      offer.OnFreeClicked();
    driver.Step(300);  // until the video has ended
    EventSender::Dispose();
    const auto events = EventSender::CachedEvents();
    EXPECT_EQ(std::ranges::count(events, "EGO-1-FREE", &EventSender::CachedEvent::st2), !watches);
  }
}

TEST_F(LevelDialogsTest, AnABTestCanChangeTheNumberOfMoves) {
  Play(8);
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyAbMoveCount, "7");
  EgoDialog& offer = OfferMoves();
  EXPECT_EQ(driver.Text("Offer/Moves/Count"), "+7");
  EXPECT_NE(driver.Text("Offer/Info").find(">7<"), std::string::npos);
  const int moves = bench->Level().MovesLeft();
  offer.OnFreeClicked();
  driver.Step(OfferSteps);
  EXPECT_EQ(bench->Level().MovesLeft(), moves + 7);
}

// The player gets the number of moves that the offer shows, even if the A/B test sets an invalid number or
// changes it while the offer is open.
TEST_F(LevelDialogsTest, AnOfferGivesWhatItShows) {
  const struct {
    const char* Moves;
    int GrantedMoves;
  } cases[] = {{"-5", 5}, {"1000000", 5}, {"99", 99}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.Moves);
    Play(8);
    SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyAbMoveCount, c.Moves);
    EgoDialog& offer = OfferMoves();
    EXPECT_NE(driver.Text("Offer/Moves/Count").find(std::to_string(c.GrantedMoves)), std::string::npos);
    SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyAbMoveCount, "8");
    const int moves = bench->Level().MovesLeft();
    offer.OnFreeClicked();
    driver.Step(OfferSteps);
    EXPECT_EQ(bench->Level().MovesLeft(), moves + c.GrantedMoves);
  }
}

// --- Before a level ---

// The player has left level 30, and is on the map.
struct PrelevelDialogTest : LevelDialogsTest {
  PrelevelDialogTest() {
    Play(30);
    TessarySceneManager::CurrentScene = Scenes::Map;
  }
  void Open(int levelNo) {
    dialogs->ShowDialog<PrelevelDialog>("PrelevelDialog")->SetContent({.LevelNo = levelNo});
    driver.Step(OpeningSteps);
  }
};

TEST_F(PrelevelDialogTest, SpecialItemsAreLockedUntilLevelSixIsWon) {
  SetLevelsWon(5);
  Open(9);
  EXPECT_FALSE(driver.Part("Rocket/Free").Active());
}

TEST_F(PrelevelDialogTest, SpecialItemsAreChosenBeforeALevel) {
  SetLevelsWon(6);
  SetAmount(InventoryItemType::Rocket, 1);
  SetAmount(InventoryItemType::DiscoBall, 2);
  SetAmount(InventoryItemType::Coins, 150);
  Open(9);
  driver.Press("Bomb/Free");  // the player has none, so some are offered for sale
  EXPECT_EQ(driver.Front(), "BuyResourcesDialog");
  driver.Step(OpeningSteps);
  ::support::ExpectFailures(1);
  DatabaseManager::Instance()->ExecuteQuery("pragma query_only = 1");  // as on a full disk
  driver.Press("Buy");
  EXPECT_EQ(driver.Front(), "BuyResourcesDialog");
  DatabaseManager::Instance()->ExecuteQuery("pragma query_only = 0");
  driver.Press("Buy");
  EXPECT_EQ(driver.Front(), "PrelevelDialog");
  driver.Step(OpeningSteps);
  EXPECT_EQ(driver.Part("Bomb/Free").WorldScale(), driver.Part("Rocket/Free").WorldScale());
  driver.Press("DiscoBall/Free");
  driver.Press("Rocket/Free");
  driver.Press("Rocket/Free");
  static_cast<PrelevelDialog*>(dialogs->GetActiveDialog())->OnPlayClick();
  EXPECT_EQ(LevelBuilder::OpenedAttempt->SpecialItems, (std::vector{ItemType::Bomb, ItemType::DiscoBall}));
  EXPECT_EQ(LevelBuilder::OpenedAttempt->LevelNo, 9);
}

TEST_F(PrelevelDialogTest, LevelSevenExplainsTheSpecialItemsOnce) {
  SetLevelsWon(6);
  const auto findTutorial = [&] { return driver.Part(".").GetInChildren<PrelevelTutorial>(); };
  Open(7);
  driver.Step(OpeningSteps);  // until the explanation has appeared
  ASSERT_TRUE(findTutorial());
  driver.Tap(engine::Vec2(findTutorial()->Dialog->FindDescendant("Button")->WorldPosition()));
  EXPECT_FALSE(findTutorial());
  driver.Press("Close");
  Open(7);
  driver.Step(OpeningSteps);
  EXPECT_FALSE(findTutorial());
  driver.Press("Play");
  EXPECT_EQ(LevelBuilder::OpenedAttempt->LevelNo, 7);
}

TEST_F(PrelevelDialogTest, WithoutALifeNoLevelBegins) {
  SetLives(0);
  Open(9);
  driver.Press("Play");
  EXPECT_EQ(driver.Front(), "NoLivesLeftMapDialog");
  driver.Step(OpeningSteps);
  driver.Press("Close");
  EXPECT_EQ(driver.Front(), "PrelevelDialog");
  driver.Step(OpeningSteps);
  driver.Press("Close");
  EXPECT_EQ(*PrelevelDialog::ChosenLevel, -1);
  EXPECT_EQ(LevelBuilder::OpenedAttempt->LevelNo, 30);
}

// --- All dialogs ---

TEST_F(LevelDialogsTest, TheBoardStaysPlayableAfterAThousandRandomTaps) {
  Play(8);
  SetLevelsWon(7);
  SetAmount(InventoryItemType::Coins, 100000);
  SetAmount(InventoryItemType::Bomb, 3);
  std::mt19937 random(5);
  const auto randomBelow = [&](int end) { return int(random() % unsigned(end)); };
  const std::function<void()> openers[] = {
      [&] { dialogs->ShowDialog("QuitDialog"); },
      [&] { dialogs->ShowDialog("SettingsDialog"); },
      [&] { dialogs->ShowDialog<PrelevelDialog>("PrelevelDialog")->SetContent({.LevelNo = 8}); },
      [&] { OfferMoves(5); },
      [&] { bench->Level().Lose(false); },
      [&] { OutOfLivesDialog::CreateAndShowOutOfLivesDialog(OutOfLivesDialog::Play); },
  };
  for (int i = 0; i < 1000; ++i) {
    if (!LevelBuilder::ActiveLevel()) Play(8);
    if (driver.Front().empty() || randomBelow(40) == 0) openers[randomBelow(int(std::size(openers)))]();
    if (randomBelow(20) == 0) engine::Input::Instance().ReportBack();
    driver.Tap({float(randomBelow(80)) / 10 - 4, float(randomBelow(120)) / 10 - 6});
    driver.Step(randomBelow(12));
  }
  dialogs->ClearAll(true);
  LevelBuilder::Instance()->RetryLevel();
  driver.Step(60 * 5);
  EXPECT_EQ(driver.Front(), "");
  bench->StepUntilSettled();
  EXPECT_EQ(bench->ActiveHolds(), "");
  const int moves = bench->MovesLeft();
  bench->Tap(0, 0);
  EXPECT_EQ(bench->MovesLeft(), moves - 1);
}

}  // namespace
}  // namespace game
