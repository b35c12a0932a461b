// Tutorials allow only the taps that they explain, and undo all their changes.
#include <gtest/gtest.h>

#include <cstdlib>

#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "data/booster_catalogue.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "engine/texts.h"
#include "items/item.h"
#include "items/solid_color_item.h"
#include "levels/item_types.h"
#include "levels/level_record.h"
#include "play/booster_button.h"
#include "play/booster_manager.h"
#include "play/tutorial_manager.h"
#include "support/board_fixture.h"
#include "support/dialog_driver.h"

namespace game {
namespace {

TutorialManager& Tutorial() { return *TutorialManager::Instance(); }

TEST(TutorialsTest, AllowTapsOnHighlightedCellsAsSoonAsTheirCubesLand) {
  BoardFixture bench(*LoadLevelRecord(1), 1, 1, true);
  const int moves = bench.MovesLeft();
  bench.Tap(0, 1);  // a group, but not the highlighted one
  EXPECT_EQ(bench.MovesLeft(), moves);
  bench.Tap(3, 3);
  EXPECT_EQ(bench.MovesLeft(), moves - 1) << "a tap must count before the text has appeared";
  const Cell& next = bench.Cell(2, 0);
  EXPECT_FALSE(Tutorial().CanClick(&next));
  for (int i = 0; i < 60 && !Tutorial().CanClick(&next); ++i) bench.Step();
  EXPECT_FALSE(Tutorial().DialogPanel->ActiveSelf()) << "the next tap must not wait for the same text again";
  bench.Tap(2, 0);
  bench.Step(200);
  EXPECT_EQ(bench.MovesLeft(), moves - 2);
  EXPECT_TRUE(Tutorial().CanClick(&bench.Cell(0, 4)));
}

// In level 2, the cubes that form the second rocket reach up to the top row. Text above them would cover the
// goals.
TEST(TutorialsTest, NeverCoverTheGoalsWithTheirText) {
  BoardFixture bench(*LoadLevelRecord(2), 2, 1, true);
  bench.Tap(3, 4);
  bench.Tap(3, 4);
  for (int i = 0; i < 300 && !Tutorial().CanClick(&bench.Cell(0, 5)); ++i) bench.Step();
  bench.StepUntilSettled();
  bench.Step(120);
  ASSERT_TRUE(Tutorial().DialogPanel->Active());
  EXPECT_LT(Tutorial().DialogPanel->Position().y, 5);
  EXPECT_FALSE(Tutorial().RedPanel->Active()) << "its arrows would point away from the cells";
}

TEST(TutorialsTest, ExplainANewPieceInOneStep) {
  BoardFixture bench(*LoadLevelRecord(6), 6, 1, true);
  const Item& balloon = *bench.ItemAt(0, 0);
  const Sorting before = GetItemSorting(0);
  EXPECT_EQ(balloon.GetSorting().LayerId, engine::Layer::Dialogs);
  bench.Step(40);
  Tutorial().ContinueClicked();
  bench.Step(3);
  EXPECT_FALSE(TutorialManager::TutorialActive());
  EXPECT_EQ(balloon.GetSorting().LayerId, before.LayerId);
  EXPECT_EQ(bench.ActiveHolds(), "");
}

// These levels contain hats, fish or ufos, which have their own drawing order, or cubes that fall into
// another row, where their order changes.
TEST(TutorialsTest, RestoreTheDrawingOrderOfPieces) {
  for (const int levelNo : {31, 321, 351, 1101}) {
    SCOPED_TRACE(levelNo);
    BoardFixture bench(*LoadLevelRecord(levelNo), levelNo, 1, true);
    bench.Step(60);
    if (levelNo == 351)
      bench.Tap(0, 1);
    else
      Tutorial().ContinueClicked();
    bench.StepUntilSettled();
    EXPECT_FALSE(TutorialManager::TutorialActive());
    for (const Cell* cell : bench.Level().CurrentGrid->WalkOnExistings()) {
      if (!cell->HasItem()) continue;
      Item& item = *cell->CurrentItem();
      const Sorting sorting = item.GetSorting();
      item.OnCellChanged();
      EXPECT_EQ(sorting.Order, item.GetSorting().Order) << Name(item.GetItemType()) << cell->ToString();
    }
  }
}

// The first tap may come while pieces are still turning grey. The tapped cubes are reused later, so they must
// also get their colour back.
TEST(TutorialsTest, LeaveNoPieceGrey) {
  BoardFixture bench(*LoadLevelRecord(651), 651, 1, true);
  std::vector<engine::Link<engine::Sprite>> cubes;
  for (int x : {1, 3, 5, 7})
    if (auto* cube = dynamic_cast<SolidColorItem*>(bench.ItemAt(x, 1)))
      cubes.push_back(cube->CurrentSpriteRenderer);
  bench.Step(10);
  ASSERT_LT(cubes.at(0)->Color.R, 1);
  bench.Tap(3, 1);
  bench.Step(60);
  EXPECT_FALSE(TutorialManager::TutorialActive());
  for (const auto& cube : cubes) EXPECT_EQ(cube->Color.R, 1);
}

// The tutorial of this level highlights all cells, and is shown in every attempt until the level is won.
TEST(TutorialsTest, LeaveRoomForChosenBoostersEvenIfTheyNeedAllCells) {
  BoardFixture bench(*LoadLevelRecord(1701), 1701, 1, true);
  bench.Data().Inventory.SetItemAmount(InventoryItemType::Rocket, 1, false, false);
  LevelBuilder::Instance()->RetryLevel({ItemType::Rocket});
  bench.Step(10);
  EXPECT_TRUE(TutorialManager::TutorialActive());
  EXPECT_NE(bench.Board().find('R'), std::string::npos);
  EXPECT_EQ(bench.Data().Inventory.GetItemAmount(InventoryItemType::Rocket), 0);
}

TEST(TutorialsTest, KeepThreeLinesOfTextAboveTheButton) {
  engine::SetLanguage("ru");
  BoardFixture bench(*LoadLevelRecord(21), 21, 1, true);
  bench.Step(60);
  const engine::Label& text = *Tutorial().TutorialText;
  ASSERT_EQ(text.LineCount(), 3);
  const float lowestLetter = text.Host().Position().y - 1.5f * text.EmSize();
  const float button =
      Tutorial().ButtonPanel->Position().y + Tutorial().ButtonPanel->Get<engine::Sprite>()->Size.y / 2;
  EXPECT_GT(lowestLetter, button + 0.15f);
  engine::SetLanguage("en");
}

TEST(TutorialsTest, LetThePlayerUseTheFirstHammer) {
  BoardFixture bench(*LoadLevelRecord(10), 10, 1, true);
  EXPECT_FALSE(TutorialManager::TutorialActive()) << "the tutorial needs a hammer";
  bench.Data().Inventory.SetItemAmount(InventoryItemType::Hammer, 1, false, false);
  for (int no = 1; no < 10; ++no) bench.Data().Levels.SaveOrUpdateLevel(no, 1000, 3);
  LevelBuilder::Instance()->RetryLevel();
  bench.Step(60);
  ASSERT_TRUE(TutorialManager::TutorialActive());
  EXPECT_TRUE(Tutorial().DialogPanel->Active());
  BoosterManager& boosters = *BoosterManager::Instance();
  boosters.CheckLockStates();
  boosters.ItemClicked(InventoryItemType::Hammer);
  bench.Step(40);
  EXPECT_EQ(boosters.CurrentState(), BoosterManager::BoosterState::Selected);
  bench.Tap(4, 1);
  EXPECT_EQ(bench.Data().Inventory.GetItemAmount(InventoryItemType::Hammer), 1)
      << "only the highlighted cell may be hit";
  bench.Tap(4, 0);
  bench.Step(60 * 4);
  EXPECT_FALSE(TutorialManager::TutorialActive());
  EXPECT_EQ(bench.Data().Inventory.GetItemAmount(InventoryItemType::Hammer), 0);
  EXPECT_TRUE(bench.Data().Once.IsCompleted(KeyTutorial10));
  EXPECT_FALSE(boosters.ButtonsLocked);
  EXPECT_EQ(bench.ActiveHolds(), "");
}

TEST(TutorialsTest, PresentEachLaterBoosterOnce) {
  for (const BoosterKind& booster : BoosterKinds()) {
    if (booster.IsPiece() || booster.Type == InventoryItemType::Hammer) continue;
    SCOPED_TRACE(booster.Name);
    BoardFixture bench(*LoadLevelRecord(booster.UnlockLevel), booster.UnlockLevel, 1, true);
    bench.Step(60);
    ASSERT_TRUE(TutorialManager::TutorialActive());
    EXPECT_TRUE(Tutorial().DialogPanel->Active());
    DialogDriver().Tap({0, 0});
    bench.Step(60);
    EXPECT_FALSE(TutorialManager::TutorialActive());
    EXPECT_EQ(bench.ActiveHolds(), "");
    LevelBuilder::Instance()->RetryLevel();
    bench.Step(5);
    EXPECT_FALSE(TutorialManager::TutorialActive());
  }
}

TEST(TutorialsTest, ExplainCombosAndBubblesWhateverPiecesEnter) {
  const int seeds = std::getenv("BRISKLET_LONG") ? 100 : 2;
  for (const int levelNo : {5, 15})
    for (int seed = 1; seed <= seeds; ++seed) {
      SCOPED_TRACE(testing::Message() << "level " << levelNo << ", seed " << seed);
      BoardFixture bench(*LoadLevelRecord(levelNo), levelNo, uint64_t(seed), true);
      for (int i = 0; i < 25 && TutorialManager::TutorialActive(); ++i) {
        if (levelNo == 5)
          bench.Tap(3 + i % 2, 4);
        else
          bench.Tap(1 + i % 5, 1 + i / 5);
      }
      EXPECT_FALSE(TutorialManager::TutorialActive());
      bench.StepUntilSettled();
      EXPECT_EQ(bench.ActiveHolds(), "");
    }
}

// The player restarts the level during a tutorial.
TEST(TutorialsTest, EndWithTheirAttempt) {
  BoardFixture bench(*LoadLevelRecord(10), 10, 1, true);
  bench.Data().Inventory.SetItemAmount(InventoryItemType::Hammer, 1, false, false);
  LevelBuilder::Instance()->RetryLevel();
  bench.Step(60);
  EXPECT_FALSE(*TutorialManager::ShowBoosterPanel);
  bench.Data().Inventory.SetItemAmount(InventoryItemType::Hammer, 0, false, false);
  LevelBuilder::Instance()->RetryLevel();
  bench.Step(5);
  EXPECT_FALSE(TutorialManager::TutorialActive());
  EXPECT_TRUE(*TutorialManager::ShowBoosterPanel);
  EXPECT_FALSE(BoosterManager::Instance()->ButtonsLocked);
  EXPECT_EQ(BoosterManager::Instance()->FindButton(InventoryItemType::Hammer)->Free->Tag, "SpriteButton");
  bench.StepUntilSettled();
  EXPECT_EQ(bench.ActiveHolds(), "");
}

}  // namespace
}  // namespace game
