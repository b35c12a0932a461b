// Taps the levels at random, in the middle of everything that moves, and looks whether the board stays sound.
#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

#include "board/cell.h"
#include "board/hint_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/level_record.h"
#include "board/tessary_grid.h"
#include "data/inventory_item_type.h"
#include "engine/node.h"
#include "items/fake_item.h"
#include "levels/level_drawing.h"
#include "play/booster_manager.h"
#include "support/board_bench.h"
#include "support/random_level.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

// Each piece stands in its cell and is seen there, nothing floats, waits for a rocket that never comes or has
// lost its points, and nobody holds the board back.
void CheckCalmBoard(const BoardBench& bench) {
  ASSERT_EQ(bench.Holds(), "") << bench.Board();
  for (const Cell* cell : bench.Level().CurrentGrid->WalkOnExistings()) {
    Item* item = cell->HasItem() ? cell->CurrentItem() : nullptr;
    if (!item || dynamic_cast<const FakeItem*>(item)) continue;
    ASSERT_EQ(item->CurrentCell(), cell);
    const Cell* below = cell->FirstExistingBottomCell;
    const bool floats = below && !below->HasItem() && item->CanFall();
    ASSERT_FALSE(floats && bench.Level().TurnNo() > 0) << cell->ToString() << "\n" << bench.Board();
    ASSERT_EQ(item->IncomingFireworksRocketCount(), 0) << cell->ToString() << "\n" << bench.Board();
    ASSERT_TRUE(item->CanRaiseScore() || item->IsSpecialItem()) << cell->ToString() << "\n" << bench.Board();
    ASSERT_LT(engine::Length(item->Host().WorldPosition() - cell->GetFrozenPosition()), 0.01f)
        << cell->ToString() << "\n"
        << bench.Board();
    ASSERT_EQ(item->Host().Scale(), engine::Vec3(1, 1, 1)) << cell->ToString();
  }
}

// Plays until the level ends, and gives the state of the board now and then.
std::vector<uint64_t> Attempt(BoardBench& bench, int seed) {
  std::minstd_rand random{unsigned(seed)};
  const auto below = [&](int end) { return int(random() >> 8) % end; };
  const Level& level = bench.Level();
  std::vector<uint64_t> states;
  for (int taps = 0; taps < 200 && !level.LevelWon() && level.EgoDialogIndex == 0; ++taps) {
    bench.Tap(below(level.CurrentGrid->Width), below(level.CurrentGrid->Height));
    bench.Step(below(30));
    if (below(10) > 0) continue;
    bench.StepUntilCalm();
    bench.Step(40);  // what was knocked off flies on for a while, and holds the win
    states.push_back(bench.Hash());
    if (!level.LevelWon() && bench.MovesLeft() > 0) CheckCalmBoard(bench);
    if (testing::Test::HasFatalFailure()) break;
  }
  bench.StepUntilCalm();
  return states;
}

// The first levels differ most.
int StepOfSample(int levelNo) { return levelNo < 30 ? 8 : 150; }

TEST(Soak, BoardsStaySoundWhateverIsTapped) {
  const bool isLong = std::getenv("BRISKLET_LONG");
  for (int seed = 1; seed <= (isLong ? 8 : 1); ++seed)
    for (int levelNo = isLong ? 1 : 6; const auto record = LoadLevelRecord(levelNo);
         levelNo += isLong ? 1 : StepOfSample(levelNo)) {
      SCOPED_TRACE("level " + std::to_string(levelNo) + ", seed " + std::to_string(seed));
      BoardBench bench(*record, levelNo, uint64_t(seed));
      Attempt(bench, seed);
      if (auto* dialogs = DialogManager::Instance()) dialogs->ClearAll(true);
      LevelBuilder::Instance()->RetryLevel();
      bench.Step(200);
      CheckCalmBoard(bench);
      if (HasFatalFailure()) return;
    }
}

// --- All kinds of pieces together ---

constexpr InventoryItemType boosters[] = {InventoryItemType::Hammer, InventoryItemType::Anvil,
                                          InventoryItemType::BoxingGlove, InventoryItemType::Dice};

// Won, or nothing can be done any more.
bool IsOver(const Level& level) { return level.LevelWon() || HintManager::Instance()->HintsDisabled.Held(); }

// Balloons of the elephants fly on when the board is calm, and what has landed wobbles for a while.
void ComeToRest(BoardBench& bench) {
  do {
    bench.StepUntilCalm();
    bench.Step(120);
  } while (!bench.Calm());
}

// Taps and boosters in the middle of everything; now and then the player begins anew.
void PlayWildly(BoardBench& bench, std::minstd_rand& random) {
  const auto below = [&](int end) { return int(random() >> 8) % end; };
  for (int taps = 10 + below(30); taps > 0 && !bench.Level().LevelWon(); --taps) {
    if (below(8) == 0) BoosterManager::Instance()->ItemClicked(boosters[below(4)]);
    bench.Tap(below(bench.Level().CurrentGrid->Width), below(bench.Level().CurrentGrid->Height));
    bench.Step(below(40));
    if (below(60) > 0) continue;
    LevelBuilder::Instance()->RetryLevel();
    ComeToRest(bench);
  }
  BoosterManager::Instance()->ShouldCancellSelectedItem();
}

// What a player would hit now: what goals count, what covers cells, and what keeps others from sinking.
bool IsWanted(const Level& level, const Cell& cell) {
  if (cell.HasBubble || cell.HasCellItem()) return true;
  if (cell.HasItem() && level.CanBeCollected(cell.CurrentItem()->GetItemType())) return true;
  for (int y = cell.Y + 1; y < level.CurrentGrid->Height; ++y) {
    const Cell& above = *level.CurrentGrid->At(cell.X, y);
    const ItemType type = above.HasItem() ? above.CurrentItem()->GetItemType() : ItemType::None;
    if (type == ItemType::Duck || type == ItemType::GiantDuck || type == ItemType::Ufo) return true;
  }
  return false;
}

// Hits pieces until all goals are met: what is wanted, then everything, then a move in each column.
void ExpectCanBeWon(BoardBench& bench) {
  constexpr int rounds = 60, hitsInARound = 8;
  const Level& level = bench.Level();
  TessaryGrid& grid = *level.CurrentGrid;
  for (int round = 0; round < rounds && !IsOver(level); ++round) {
    for (int hit = 1; hit <= hitsInARound; ++hit) {
      for (Cell* cell : grid.WalkOnExistings())
        if (!IsOver(level) && (hit == hitsInARound || IsWanted(level, *cell)))
          grid.AdminClickTool(cell->CurrentItem(), cell);
      bench.StepUntilCalm();
    }
    for (int x = 0; x < grid.Width && !IsOver(level); ++x) bench.Tap(x, round % grid.Height);
    bench.StepUntilCalm();
  }
  EXPECT_TRUE(IsOver(level)) << "left: " << bench.Goals() << "\n" << bench.Board();
}

// Sees the end, and begins anew.
void ExpectAnEnd(BoardBench& bench) {
  if (bench.Level().LevelWon()) {
    for (int i = 0; i < 20 && bench.Level().Phase != LevelPhase::Skippable; ++i) bench.Step(60);
    EXPECT_EQ(bench.Level().Phase, LevelPhase::Skippable);
    LevelBuilder::Instance()->TapToSkip();
  }
  bench.Step(200);
  if (auto* dialogs = DialogManager::Instance()) dialogs->ClearAll(true);
  LevelBuilder::Instance()->RetryLevel();
  bench.Step(200);
  ComeToRest(bench);
  if (!IsOver(bench.Level())) CheckCalmBoard(bench);
}

TEST(Soak, AllKindsOfPiecesGetAlong) {
  const unsigned boards = std::getenv("BRISKLET_LONG") ? 2000 : 6;
  for (unsigned seed = 1; seed <= boards && !HasFailure(); ++seed) {
    const std::string drawing = DrawRandomLevel(seed);
    SCOPED_TRACE("seed " + std::to_string(seed) + "\n" + drawing);
    BoardBench bench(ReadLevelDrawing(drawing), 30, seed);
    for (const InventoryItemType booster : boosters)
      bench.Data().Inventory.SetItemAmount(booster, 100, false, false);
    std::minstd_rand random{seed};
    PlayWildly(bench, random);
    ComeToRest(bench);
    if (!IsOver(bench.Level())) CheckCalmBoard(bench);
    if (!HasFailure()) ExpectCanBeWon(bench);
    ExpectAnEnd(bench);
  }
}

// --- Chance ---

// An attempt is its level, its seed and its taps.
TEST(Soak, TheSameTapsGiveTheSameBoards) {
  for (const int levelNo : {9, 24}) {
    std::vector<uint64_t> states[2];
    for (auto& run : states) {
      BoardBench bench(*LoadLevelRecord(levelNo), levelNo, 7);
      run = Attempt(bench, 7);
    }
    EXPECT_FALSE(states[0].empty());
    EXPECT_EQ(states[0], states[1]) << "level " << levelNo;
  }
}

}  // namespace
}  // namespace game
