// Tutorials allow only the taps that they explain, and undo all their changes.
#include <gtest/gtest.h>

#include <cstdlib>

#include "board/abstract_tap_listener.h"
#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "data/booster_catalogue.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "engine/label.h"
#include "engine/mesh.h"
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

// The boards of the first levels are made for their tutorials, so some tests play them as shipped. The other
// tests draw a small board, and choose the tutorial by the number of its level.
constexpr const char* smallBoard =
    "y y r b b\n"
    "r b b y y";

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
  EXPECT_TRUE(bench.StepUntil([&] { return Tutorial().CanClick(&bench.Cell(0, 4)); }));
  EXPECT_EQ(bench.MovesLeft(), moves - 2);
}

// In level 2, the cubes that form the second rocket reach up to the top row. Text above them would cover the
// goals.
TEST(TutorialsTest, NeverCoverTheGoalsWithTheirText) {
  BoardFixture bench(*LoadLevelRecord(2), 2, 1, true);
  bench.Tap(3, 4);  // creates a rocket
  bench.Tap(3, 4);
  ASSERT_TRUE(bench.StepUntil([&] { return Tutorial().CanClick(&bench.Cell(0, 5)); }));
  bench.StepUntilSettled();
  bench.Step(120);
  ASSERT_TRUE(Tutorial().DialogPanel->Active());
  EXPECT_LT(Tutorial().DialogPanel->Position().y, 5);
  EXPECT_FALSE(Tutorial().RedPanel->Active()) << "its arrows would point away from the cells";
}

TEST(TutorialsTest, ExplainANewPieceInOneStep) {
  BoardFixture bench({.Board = "y y b\nba r r", .LevelNo = 6});
  const Item& balloon = *bench.ItemAt(0, 0);
  const Sorting before = GetItemSorting(0);
  EXPECT_EQ(balloon.GetSorting().LayerId, engine::Layer::Dialogs);
  EXPECT_FALSE(Tutorial().CanClick(&bench.Cell(0, 1))) << "the player can't have read the text yet";
  bench.Step(40);
  Tutorial().ContinueClicked();
  bench.Step(3);
  EXPECT_FALSE(TutorialManager::TutorialActive());
  EXPECT_EQ(balloon.GetSorting().LayerId, before.LayerId);
  EXPECT_EQ(bench.ActiveHolds(), "");
}

// Whether a dark overlay covers the middle of the cell, even if it is nearly invisible.
bool IsDarkened(const Cell& cell) {
  const engine::Vec2 middle(cell.X, cell.Y);
  for (const engine::Mesh* overlay : LevelBuilder::Instance()->Host().GetAllInChildren<engine::Mesh>())
    for (size_t i = 0; i < overlay->Triangles.size(); i += 3) {
      const auto corner = [&](size_t no) {
        return overlay->Points.at(size_t(overlay->Triangles[i + no])).Place;
      };
      const engine::Vec2 min = glm::min(corner(0), glm::min(corner(1), corner(2)));
      const engine::Vec2 max = glm::max(corner(0), glm::max(corner(1), corner(2)));
      if (engine::Rect{min, max}.Contains(middle)) return true;
    }
  return false;
}

// The overlay still fades out when the pieces return to the layer below it.
TEST(TutorialsTest, LeaveHighlightedPiecesBrightAtTheEnd) {
  BoardFixture bench({.Board = "y +  + r\n"
                               "b GP + b\n"
                               "r y  g y",
                      .LevelNo = 161});
  bench.Step(60);
  Tutorial().ContinueClicked();
  ASSERT_TRUE(bench.StepUntil([] { return !TutorialManager::TutorialActive(); }));
  EXPECT_TRUE(IsDarkened(bench.Cell(0, 0)));
  for (const int x : {1, 2})
    for (const int y : {1, 2}) EXPECT_FALSE(IsDarkened(bench.Cell(x, y))) << x << "," << y;
}

TEST(TutorialsTest, RestoreTheDrawingOrderOfPieces) {
  const struct {
    const char* Description;
    int LevelNo;
    const char* Board;
    bool TapsBoard = false;
  } cases[] = {{"hats have their own order", 31, "r ha r y\ny ha b ha"},
               {"fish have their own order", 321, "r y r y\ny f1 b f2"},
               {"saucers have their own order", 1101, "b uf uf uf\nr y r y"},
               {"the order of cubes changes when they fall into another row", 351,
                "b g ho\nr b r\ny y b\nr b g", true}};
  for (const auto& [description, levelNo, board, tapsBoard] : cases) {
    SCOPED_TRACE(description);
    BoardFixture bench({.Board = board, .LevelNo = levelNo});
    bench.Step(60);
    ASSERT_TRUE(TutorialManager::TutorialActive());
    if (tapsBoard)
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

// The tapped cubes are reused later, so they must also get their colour back.
TEST(TutorialsTest, LeaveNoPieceGrey) {
  BoardFixture bench({.Board = "r b g so b so\n"
                               "b y y y b r\n"
                               "r g b g r b",
                      .LevelNo = 651});
  std::vector<engine::Link<engine::Sprite>> cubes;  // turn grey; the player taps the first two
  for (int x : {1, 3, 5})
    cubes.push_back(dynamic_cast<SolidColorItem&>(*bench.ItemAt(x, 1)).CurrentSpriteRenderer);
  bench.Step(10);
  ASSERT_LT(cubes.at(0)->Color.R, 1);
  bench.Tap(3, 1);
  bench.Step(60);
  EXPECT_FALSE(TutorialManager::TutorialActive());
  for (const auto& cube : cubes) EXPECT_EQ(cube->Color.R, 1);
}

// The tutorial of this level highlights all cells, and is shown in every attempt until the level is won.
TEST(TutorialsTest, LeaveRoomForChosenBoostersEvenIfTheyNeedAllCells) {
  BoardFixture bench({.Board = smallBoard, .LevelNo = 1701});
  bench.Data().Inventory.SetItemAmount(InventoryItemType::Rocket, 1, false, false);
  LevelBuilder::Instance()->RetryLevel({ItemType::Rocket});
  bench.Step(10);
  EXPECT_TRUE(TutorialManager::TutorialActive());
  EXPECT_NE(bench.Board().find('R'), std::string::npos);
  EXPECT_EQ(bench.Data().Inventory.GetItemAmount(InventoryItemType::Rocket), 0);
}

TEST(TutorialsTest, KeepThreeLinesOfTextAboveTheButton) {
  engine::SetLanguage("ru");
  BoardFixture bench({.Board = smallBoard, .LevelNo = 21});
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
  BoardFixture bench({.Board = smallBoard, .LevelNo = 10});
  EXPECT_FALSE(TutorialManager::TutorialActive()) << "the tutorial needs a hammer";
  bench.Data().Inventory.SetItemAmount(InventoryItemType::Hammer, 1, false, false);
  for (int no = 1; no < 10; ++no) bench.Data().Levels.SaveOrUpdateLevel(no, 1000, 3);
  LevelBuilder::Instance()->RetryLevel();
  bench.Step(60);
  ASSERT_TRUE(TutorialManager::TutorialActive());
  EXPECT_TRUE(Tutorial().DialogPanel->Active());
  BoosterManager& boosters = *BoosterManager::Instance();
  boosters.CheckLockStates();
  {
    const InputBlocker blocker = BlockInput();  // for example, because the reward server hasn't responded yet
    boosters.ItemClicked(InventoryItemType::Hammer);
  }
  boosters.ItemClicked(InventoryItemType::Hammer);
  bench.Step(40);
  EXPECT_EQ(boosters.CurrentState(), BoosterManager::BoosterState::Selected);
  EXPECT_GT(Tutorial().BackImage->Color.A, 0) << "the cell to be hit must stand out";
  bench.Tap(4, 1);
  EXPECT_EQ(bench.Data().Inventory.GetItemAmount(InventoryItemType::Hammer), 1)
      << "only the highlighted cell may be hit";
  bench.Tap(4, 0);
  EXPECT_TRUE(bench.StepUntil([] { return !TutorialManager::TutorialActive(); }));
  bench.StepUntilSettled();
  EXPECT_EQ(bench.Data().Inventory.GetItemAmount(InventoryItemType::Hammer), 0);
  EXPECT_TRUE(bench.Data().Once.IsCompleted(KeyTutorial10));
  EXPECT_FALSE(boosters.ButtonsLocked);
  EXPECT_EQ(bench.ActiveHolds(), "");
}

TEST(TutorialsTest, PresentEachLaterBoosterOnce) {
  for (const BoosterKind& booster : BoosterKinds()) {
    if (booster.IsPiece() || booster.Type == InventoryItemType::Hammer) continue;
    SCOPED_TRACE(booster.Name);
    BoardFixture bench({.Board = smallBoard, .LevelNo = booster.UnlockLevel});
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
  BoardFixture bench({.Board = smallBoard, .LevelNo = 10});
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
