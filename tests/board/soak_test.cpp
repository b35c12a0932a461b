// Taps the levels at random, in the middle of everything that moves, and looks whether the board stays sound.
#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/level_record.h"
#include "board/tessary_grid.h"
#include "dialogs/dialog_manager.h"
#include "engine/node.h"
#include "items/fake_item.h"
#include "support/board_bench.h"

namespace game {
namespace {

// Each piece stands in its cell and is seen there, and nobody holds the board back.
void CheckCalmBoard(const BoardBench& bench) {
  ASSERT_EQ(bench.Holds(), "") << bench.Board();
  for (const Cell* cell : bench.Level().CurrentGrid->WalkOnExistings()) {
    const Item* item = cell->HasItem() ? cell->CurrentItem() : nullptr;
    if (!item || dynamic_cast<const FakeItem*>(item)) continue;
    ASSERT_EQ(item->CurrentCell(), cell);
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
  for (int taps = 0; taps < 200 && !level.LevelWon && level.EgoDialogIndex == 0; ++taps) {
    bench.Tap(below(level.CurrentGrid->Width), below(level.CurrentGrid->Height));
    bench.Step(below(30));
    if (below(10) > 0) continue;
    bench.StepUntilCalm();
    bench.Step(40);  // what was knocked off flies on for a while, and holds the win
    states.push_back(bench.Hash());
    if (!level.LevelWon && bench.MovesLeft() > 0) CheckCalmBoard(bench);
    if (testing::Test::HasFatalFailure()) break;
  }
  bench.StepUntilCalm();
  return states;
}

TEST(Soak, BoardsStaySoundWhateverIsTapped) {
  const bool isLong = std::getenv("BRISKLET_LONG");
  for (int seed = 1; seed <= (isLong ? 20 : 1); ++seed)
    for (int levelNo = isLong ? 1 : 6; const auto record = LoadLevelRecord(levelNo); levelNo += isLong ? 1
                                                                                                : levelNo < 30
                                                                                                    ? 8
                                                                                                    : 70) {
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
