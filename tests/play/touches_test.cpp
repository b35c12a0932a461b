// A touch belongs to the element on which it begins. The board handles only its own touches.
#include <gtest/gtest.h>

#include "board/cell.h"
#include "board/level.h"
#include "data/inventory_item_type.h"
#include "engine/collider.h"
#include "levels/level_record.h"
#include "play/booster_button.h"
#include "play/booster_manager.h"
#include "play/booster_use_background_panel.h"
#include "play/settings_panel.h"
#include "play/tutorial_manager.h"
#include "support/board_fixture.h"
#include "support/dialog_driver.h"
#include "ui/sprite_button.h"

namespace game {
namespace {

using engine::TouchPhase;

// Board on which every tap is a move.
constexpr const char* board =
    "y y y y y y y y y\n"
    "y y y y y y y y y\n"
    "y y y y y y y y y\n"
    "y y y y y y y y y\n"
    "y y y y y y y y y\n"
    "y y y y y y y y y\n"
    "y y y y y y y y y\n"
    "y y y y y y y y y\n"
    "y y y y y y y y y";

struct TouchesTest : testing::Test, DialogDriver {
  void Report(TouchPhase phase, engine::Vec2 world) {
    const engine::Camera& camera = *engine::Camera::FromBackToFront().front();
    engine::Input::Instance().ReportTouch(0, phase, camera.ToScreen(world));
    Step();
  }
  void Back() {
    engine::Input::Instance().ReportBack();
    Step(40);
  }
  engine::Vec2 At(int x, int y) { return engine::Vec2(Bench.Cell(x, y).GetFrozenPosition()); }

  static constexpr int Moves = 20;
  BoardFixture Bench{{.Board = board, .Moves = Moves}};
  DialogManager Dialogs;
};

TEST_F(TouchesTest, DoNotReachTheBoardWhenADoubleTapClosesADialog) {
  Back();
  const engine::Vec2 noButton(Part("No").WorldPosition());
  for (const engine::Vec2 position : {noButton, At(3, 0)}) {  // on the dialog's button, and beside the dialog
    if (Front().empty()) Back();
    ASSERT_EQ(Front(), "QuitDialog");
    Tap(position);
    Step(6);
    EXPECT_EQ(Front(), "");
    Tap(position);
    EXPECT_EQ(Bench.MovesLeft(), Moves);
    Step(20);
  }
  Tap(noButton);
  EXPECT_EQ(Bench.MovesLeft(), Moves - 1) << "a later tap must reach the board";
}

TEST_F(TouchesTest, AreNoMovesIfTheyBeginElsewhereOrAreCancelled) {
  const engine::Vec2 settings(SettingsPanel::Instance()->SettingButton->Host().WorldPosition());
  Report(TouchPhase::Began, settings);
  Report(TouchPhase::Moved, At(3, 3));
  Report(TouchPhase::Ended, At(3, 3));
  EXPECT_EQ(Bench.MovesLeft(), Moves) << "a touch that began on a button is no move";
  Report(TouchPhase::Began, At(3, 3));
  engine::Input::Instance().Cancel();
  Step();
  EXPECT_EQ(Bench.MovesLeft(), Moves) << "a touch that the system cancels is no move";
}

TEST_F(TouchesTest, AreNoMovesIfTheBackKeyCancelsTheHammerMeanwhile) {
  Bench.Data().Inventory.SetItemAmount(InventoryItemType::Hammer, 1, false, false);
  BoosterManager::Instance()->ItemClicked(InventoryItemType::Hammer);
  Report(TouchPhase::Began, At(3, 3));
  Back();
  Report(TouchPhase::Ended, At(3, 3));
  EXPECT_EQ(Bench.MovesLeft(), Moves);
  Report(TouchPhase::Began, At(3, 3));
  Report(TouchPhase::Ended, At(3, 3));
  EXPECT_EQ(Bench.MovesLeft(), Moves - 1) << "the next touch is a move again";
}

TEST_F(TouchesTest, DoNotUseTheSelectedBoosterWhenAnotherOneIsDragged) {
  BoosterManager& boosters = *BoosterManager::Instance();
  Bench.Data().Inventory.SetItemAmount(InventoryItemType::Hammer, 1, false, false);
  boosters.ItemClicked(InventoryItemType::Hammer);
  Report(TouchPhase::Began,
         engine::Vec2(boosters.FindButton(InventoryItemType::Anvil)->Host().WorldPosition()));
  Report(TouchPhase::Moved, At(3, 3));
  Report(TouchPhase::Ended, At(3, 3));
  EXPECT_EQ(boosters.CurrentState(), BoosterManager::BoosterState::Selected);
  Report(TouchPhase::Began, At(3, 2));
  Report(TouchPhase::Moved, At(3, 3));
  Report(TouchPhase::Ended, At(3, 3));
  EXPECT_EQ(boosters.CurrentState(), BoosterManager::BoosterState::Busy)
      << "the finger may move on the board to aim";
}

TEST_F(TouchesTest, DoNotUseUpABoosterWhenItIsBoughtWithTwoTaps) {
  Bench.Data().Inventory.SetItemAmount(InventoryItemType::Coins, 1000, false, false);
  BoosterManager& boosters = *BoosterManager::Instance();
  const auto buyWithTwoTaps = [&](InventoryItemType type) {
    boosters.ItemClicked(type);
    WaitForDialog("BuyResourcesDialog");
    const engine::Vec2 buy(Part("Buy").WorldPosition());
    Press("Buy");
    Step(30);
    Tap(buy);
    return boosters.CurrentState();
  };
  EXPECT_NE(buyWithTwoTaps(InventoryItemType::Dice), BoosterManager::BoosterState::Selected)
      << "dice need no aim, so the next tap must use them";
  Bench.StepUntilSettled();
  EXPECT_EQ(buyWithTwoTaps(InventoryItemType::Hammer), BoosterManager::BoosterState::Selected);
  Tap(At(0, 0));
  EXPECT_EQ(boosters.CurrentState(), BoosterManager::BoosterState::Busy) << "the player may aim at once";
}

TEST_F(TouchesTest, DoNotReachTheBoardThroughTheBoosterPanel) {
  Bench.Data().Inventory.SetItemAmount(InventoryItemType::Hammer, 1, false, false);
  Step();
  BoosterManager& boosters = *BoosterManager::Instance();
  boosters.ItemClicked(InventoryItemType::Hammer);
  const engine::Node& sheet = *engine::Loop::Instance()->FindFirst<BoosterUseBackgroundPanel>()->InfoPanel;
  const engine::Node& panel = *sheet.Find("Layout/Panel");
  for (const engine::PixelSize screen :
       {engine::PixelSize{1080, 1920}, {1080, 2400}, {768, 1024}, {1600, 1800}}) {
    SCOPED_TRACE(screen.Width);
    engine::Camera::SetWindowSize(screen);
    Step(60);
    const float below =
        panel.WorldPosition().y - panel.Get<engine::BoxCollider>()->Size.y / 2 * panel.WorldScale().y;
    EXPECT_GT(below, At(4, 8).y + 0.5f);
  }
  engine::Camera::SetWindowSize({1080, 1920});
  Step(60);
  Bench.Cell(4, 8).Host().SetWorldPosition(panel.WorldPosition());
  Tap(engine::Vec2(panel.WorldPosition()));
  EXPECT_EQ(boosters.CurrentState(), BoosterManager::BoosterState::Selected);
}

// In these levels, the text of the tutorial and its button are in front of the board.
TEST(TutorialTouchesTest, CostNoMoveWhenADoubleTapClosesTheTutorial) {
  for (const auto& [levelNo, isOnText] : {std::pair(351, false), {351, true}, {651, false}}) {
    SCOPED_TRACE(testing::Message() << "level " << levelNo << (isOnText ? ", text" : ", button"));
    BoardFixture bench({.Board = board, .LevelNo = levelNo});
    const DialogDriver driver;
    driver.Step(60);
    ASSERT_TRUE(TutorialManager::TutorialActive());
    const int moves = bench.MovesLeft();
    const TutorialManager& tutorial = *TutorialManager::Instance();
    const engine::Node& tapped = isOnText ? tutorial.TutorialText->Host() : *tutorial.ButtonPanel;
    const engine::Vec2 position(tapped.WorldPosition());
    for (int i = 0; i < 2; ++i) {
      driver.Tap(position);
      driver.Step(4);
    }
    EXPECT_FALSE(TutorialManager::TutorialActive());
    EXPECT_EQ(bench.MovesLeft(), moves);
  }
}

TEST(TutorialTouchesTest, ReachTheBoardRightAfterATapOnTheTextAboveIt) {
  BoardFixture bench(*LoadLevelRecord(1), 1, 1, true);
  const DialogDriver driver;
  driver.Step(60);
  const int moves = bench.MovesLeft();
  const engine::Vec2 cube(bench.Cell(3, 4).GetFrozenPosition());
  driver.Tap(cube + engine::Vec2(0, 0.8f));  // a bit too high
  driver.Tap(cube);
  EXPECT_EQ(bench.MovesLeft(), moves - 1);
}

}  // namespace
}  // namespace game
