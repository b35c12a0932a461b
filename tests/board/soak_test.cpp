// Plays the levels with random taps, even while pieces are moving, and checks after each move that the board
// is consistent. A long run makes a million moves.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <random>

#include "board/cell.h"
#include "board/item_group.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "data/inventory_item_type.h"
#include "engine/guard.h"
#include "engine/loop.h"
#include "engine/node.h"
#include "items/fake_item.h"
#include "items/item_resources.h"
#include "levels/item_catalogue.h"
#include "levels/level_drawing.h"
#include "levels/level_record.h"
#include "play/booster_manager.h"
#include "play/tutorial_manager.h"
#include "shell/object_pool.h"
#include "support/board_fixture.h"
#include "support/random_level.h"

namespace game {
namespace {

using Random = std::minstd_rand;
int RandomBelow(Random& random, int end) { return int((random() >> 8) % unsigned(end)); }

bool IsLongRun() { return std::getenv("BRISKLET_LONG"); }

// Whether the level is won or lost, or no moves are left.
bool IsOver(const Level& level) { return level.Phase() != LevelPhase::Playing || level.MovesLeft() <= 0; }

// Waits until nothing moves at all. Even on a settled board, balloons from generators may still be flying,
// and pieces wobble for a while after landing.
void StepUntilAtRest(BoardFixture& bench) {
  do {
    bench.StepUntilSettled();
    bench.Step(120);
  } while (!bench.IsSettled());
}

// --- Rules for every board that has come to rest ---

// Counts the pieces of one type, including those in cages and under ivy.
int CountPieces(const Level& level, ItemType type) {
  int count = 0;
  for (const Cell* cell : level.CurrentGrid->WalkOnExistings()) {
    if (cell->HasCellItem()) count += cell->CellItem()->GetItemType() == type;
    for (const Item* item = cell->HasItem() ? cell->CurrentItem() : nullptr; item; item = item->GetSubItem())
      count += item->GetItemType() == type && !dynamic_cast<const FakeItem*>(item);
  }
  return count;
}

bool CanStillEnter(const Level& level, ItemType type) {
  for (const auto& column : level.PreDefinedFills)
    if (std::ranges::find(column, type, &ItemDescription::ItemType) != column.end()) return true;
  return std::ranges::any_of(*level.CurrentItemGroups, [&](const ItemGroup& group) {
    return std::ranges::any_of(group.ItemIds(), [&](TiledEditorId id) { return AsItemType(id) == type; });
  });
}

// Returns how many more pieces each goal needs than the board contains. This number never changes, because a
// piece that leaves the board counts towards its goal. Leaves out types that can still enter the board, and
// goals that don't count pieces on the board, such as bubbles or the cans of a can toss.
std::map<ItemType, int> MissingPieces(const Level& level) {
  constexpr ItemType others[] = {ItemType::Soda,      ItemType::CanToss, ItemType::Carrot, ItemType::Bird,
                                 ItemType::Billboard, ItemType::Balloon, ItemType::Bubble};
  std::map<ItemType, int> missing;
  for (const Goal& goal : level.Goals)
    if (goal.Count > 0 && !IsCube(goal.Type) && !CanStillEnter(level, goal.Type) &&
        std::ranges::find(others, goal.Type) == std::end(others))
      missing[goal.Type] = goal.Count - CountPieces(level, goal.Type);
  return missing;
}

std::string FaultOf(const Cell& cell, const Level& level) {
  const Item& item = *cell.CurrentItem();
  const Cell* below = cell.FirstExistingBottomCell;
  if (item.CurrentCell() != &cell) return "stands in another cell, too";
  if (dynamic_cast<const FakeItem*>(&item)) return "";
  if (below && !below->HasItem() && item.CanFall() && level.TurnNo() > 0) return "floats";
  if (cell.CurrentItem()->IncomingFireworksRocketCount() != 0) return "waits for a rocket that never comes";
  if (!item.CanRaiseScore() && !item.IsSpecialItem()) return "has lost its points";
  if (engine::Length(item.Host().WorldPosition() - cell.GetFrozenPosition()) > 0.01f)
    return "is drawn elsewhere";
  return item.Host().Scale() == engine::Vec3(1, 1, 1) ? "" : "has the wrong size";
}

std::string FaultOf(const Goal& goal, const Level& level) {
  const size_t kind = size_t(Index(goal.Type));
  if (goal.Count < 0) return "is below 0";
  if (level.ToGoalToItemCounts[kind] != 0) return "waits for a flight that never comes";
  const bool stopsComing = !IsCube(goal.Type) && CanStillEnter(level, goal.Type);
  return stopsComing && level.ItemCounts[kind] != CountPieces(level, goal.Type) ? "is miscounted" : "";
}

// Returns the inconsistencies of the board as text, which is empty if there are none.
std::string FaultsOf(const BoardFixture& bench) {
  const Level& level = bench.Level();
  std::string faults = bench.ActiveHolds();
  const auto add = [&](const std::string& subject, ItemType type, const std::string& fault) {
    if (!fault.empty()) faults += subject + " " + std::string(Name(type)) + " " + fault + "; ";
  };
  for (const Goal& goal : level.Goals) add("goal", goal.Type, FaultOf(goal, level));
  for (const Cell* cell : level.CurrentGrid->WalkOnExistings())
    if (cell->HasItem()) add(cell->ToString(), cell->CurrentItem()->GetItemType(), FaultOf(*cell, level));
  return faults;
}

// Counts the node and its descendants. Skips idle nodes in pools, and nodes that the next attempt reuses: the
// resources of pieces, and everything that boosters show.
int CountNodes(const engine::Node& node) {
  if (node.Get<ItemResources>() || &node == BoosterManager::Instance()->Boosters.Get()) return 0;
  const bool isPool = node.Get<ObjectPool>();
  int count = 1;
  node.ForEachChild([&](const engine::Node& child) {
    if (!isPool || child.ActiveSelf()) count += CountNodes(child);
  });
  return count;
}

int CountNodes() {
  int count = 0;
  for (const auto& root : engine::Loop::Instance()->Roots()) count += CountNodes(*root);
  return count;
}

// --- A player who taps at random ---

constexpr InventoryItemType boosters[] = {InventoryItemType::Hammer, InventoryItemType::Anvil,
                                          InventoryItemType::BoxingGlove, InventoryItemType::Dice};

void GiveBoosters(BoardFixture& bench) {
  for (const InventoryItemType booster : boosters)
    bench.Data().Inventory.SetItemAmount(booster, 1000, false, false);
}

// Returns the cells on which a tap counts as a move.
std::vector<const Cell*> FindMoves(const Level& level) {
  std::vector<const Cell*> moves;
  for (Cell* cell : level.CurrentGrid->WalkOnExistings()) {
    const auto group = cell->HasCellItem() ? std::nullopt : level.CurrentGrid->GetMatch(cell);
    if (!group || !cell->CurrentItem()->CanBeTapped()) continue;
    if (group->CanMatchExplode || cell->CurrentItem()->IsSpecialItem()) moves.push_back(cell);
  }
  return moves;
}

// Returns the possible moves. If there are none, waits until the board has been shuffled or the level is
// lost.
std::vector<const Cell*> WaitForMoves(BoardFixture& bench) {
  std::vector<const Cell*> moves = FindMoves(bench.Level());
  for (int second = 0; second < 10 && moves.empty() && !IsOver(bench.Level()); ++second) {
    bench.Step(60);
    moves = FindMoves(bench.Level());
  }
  return moves;
}

void MakeMove(BoardFixture& bench, Random& random) {
  const std::vector<const Cell*> moves = WaitForMoves(bench);
  if (IsOver(bench.Level())) return;
  ASSERT_FALSE(moves.empty()) << "no move is possible, but the level continues";
  const Cell& cell = *moves[size_t(RandomBelow(random, int(moves.size())))];
  const int movesLeft = bench.MovesLeft();
  bench.Tap(cell.X, cell.Y);
  EXPECT_EQ(bench.MovesLeft(), movesLeft - 1) << cell.ToString();
}

void PauseAndResume() {
  for (const bool isPaused : {true, false}) engine::Loop::Instance()->Pause(isPaused);
}

// Taps the board and uses boosters without waiting for anything. Now and then, the game goes to the
// background.
void PlayHastily(BoardFixture& bench, Random& random) {
  for (int taps = 1 + RandomBelow(random, 6); taps > 0 && !IsOver(bench.Level()); --taps) {
    const TessaryGrid& grid = *bench.Level().CurrentGrid;  // belongs to a new attempt if one has just started
    if (RandomBelow(random, 9) == 0) PauseAndResume();
    if (RandomBelow(random, 3) == 0)
      BoosterManager::Instance()->ItemClicked(boosters[RandomBelow(random, 4)]);
    bench.Tap(RandomBelow(random, grid.Width), RandomBelow(random, grid.Height));
    bench.Step(RandomBelow(random, 40));
  }
  BoosterManager::Instance()->CancelSelection();
}

// Plays until the attempt is over, and checks the board after each move. Returns a hash of each board.
std::vector<uint64_t> Play(BoardFixture& bench, Random& random, int maxMoves = 1000) {
  std::vector<uint64_t> states;
  StepUntilAtRest(bench);
  for (int i = 0; i < maxMoves && !IsOver(bench.Level()) && !testing::Test::HasFailure(); ++i) {
    const std::string board = bench.Board();
    const auto missing = MissingPieces(bench.Level());
    if (RandomBelow(random, 5) == 0)
      PlayHastily(bench, random);
    else
      MakeMove(bench, random);
    StepUntilAtRest(bench);
    states.push_back(bench.Hash());
    if (IsOver(bench.Level())) break;
    EXPECT_EQ(FaultsOf(bench), "") << board << "\n\n" << bench.Board();
    for (const auto& [type, count] : MissingPieces(bench.Level()))
      if (missing.contains(type))
        EXPECT_EQ(count, missing.at(type)) << Name(type) << "\n" << board << "\n\n" << bench.Board();
  }
  return states;
}

// --- The stored levels ---

// Does nothing if the level hasn't offered more moves.
void AcceptMoreMoves(BoardFixture& bench) {
  bench.Step(60);
  if (bench.Level().EgoDialogIndex == 0) return;
  bench.Level().ContinueLevelAfterDelay(5, {ItemType::Bomb, ItemType::Rocket});
  bench.Step(60);
}

void QuitAndRetry(BoardFixture& bench) {
  bench.Level().Lose(true);
  LevelBuilder::Instance()->RetryLevel();
}

// Starts a new attempt without its tutorial, and waits until the board is at rest.
void RestartLevel(BoardFixture& bench) {
  QuitAndRetry(bench);
  bench.Step(200);
  if (TutorialManager::TutorialActive()) TutorialManager::Instance()->RemoveSelf();
  StepUntilAtRest(bench);
}

void PlayStoredLevel(const LevelMetaData& record, int levelNo, int seed) {
  SCOPED_TRACE("level " + std::to_string(levelNo) + ", seed " + std::to_string(seed));
  BoardFixture bench(record, levelNo, uint64_t(seed));
  GiveBoosters(bench);
  StepUntilAtRest(bench);
  const int nodes = CountNodes();
  Random random{unsigned(seed)};
  Play(bench, random);
  AcceptMoreMoves(bench);
  Play(bench, random);
  if (bench.Level().LevelWon()) return;
  RestartLevel(bench);
  EXPECT_EQ(FaultsOf(bench), "");
  EXPECT_EQ(CountNodes(), nodes);
}

// Number of parts into which a long run is divided, so that they can run in parallel.
constexpr int ShardCount = 32;
class Soak : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(Part, Soak, testing::Range(0, IsLongRun() ? ShardCount : 1));

TEST_P(Soak, KeepsStoredLevelsConsistent) {
  // Returns the next level to play. A short run plays only some of the levels, but more of the early ones,
  // because these differ most from each other.
  const auto next = [](int levelNo) { return levelNo + (IsLongRun() ? ShardCount : levelNo < 30 ? 8 : 150); };
  for (int seed = 1; seed <= (IsLongRun() ? 16 : 1); ++seed)
    for (int levelNo = 1 + GetParam(); const auto record = LoadLevelRecord(levelNo);
         levelNo = next(levelNo)) {
      PlayStoredLevel(*record, levelNo, seed);
      if (HasFailure()) return;
    }
}

// --- All types of pieces together ---

// Whether a hit on this cell may help to win the level. Such a cell has a bubble, a covering item or a piece
// that counts for a goal, or it is below a piece that has to reach the bottom.
bool ShouldHit(const Level& level, const Cell& cell) {
  if (cell.HasBubble || cell.HasCellItem()) return true;
  if (cell.HasItem() && level.CanBeCollected(cell.CurrentItem()->GetItemType())) return true;
  for (int y = cell.Y + 1; y < level.CurrentGrid->Height; ++y) {
    const Cell& above = *level.CurrentGrid->At(cell.X, y);
    const ItemType type = above.HasItem() ? above.CurrentItem()->GetItemType() : ItemType::None;
    if (type == ItemType::Duck || type == ItemType::GiantDuck || type == ItemType::Ufo) return true;
  }
  return false;
}

// Hits cells until all goals are met. Each round first hits the cells that may help (ShouldHit), then all
// cells, then taps a cell in each column.
void ExpectCanBeWon(BoardFixture& bench) {
  constexpr int rounds = 60, hitsInARound = 8;
  const Level& level = bench.Level();
  TessaryGrid& grid = *level.CurrentGrid;
  for (int round = 0; round < rounds && !IsOver(level); ++round) {
    for (int hit = 1; hit <= hitsInARound; ++hit) {
      for (Cell* cell : grid.WalkOnExistings())
        if (!IsOver(level) && (hit == hitsInARound || ShouldHit(level, *cell)))
          grid.AdminClickTool(cell->CurrentItem(), cell);
      bench.StepUntilSettled();
    }
    for (int x = 0; x < grid.Width && !IsOver(level); ++x) bench.Tap(x, round % grid.Height);
    bench.StepUntilSettled();
  }
  EXPECT_TRUE(IsOver(level)) << "left: " << bench.Goals() << "\n" << bench.Board();
}

// Plays a random board with all types of pieces, including combinations that no stored level has.
void PlayRandomLevel(unsigned seed) {
  const std::string drawing = DrawRandomLevel(seed);
  SCOPED_TRACE("seed " + std::to_string(seed) + "\n" + drawing);
  BoardFixture bench(ReadLevelDrawing(drawing), BoardFixture::DefaultLevelNo, seed);
  GiveBoosters(bench);
  Random random{seed};
  Play(bench, random, 10);
  PlayHastily(bench, random);
  for (int i = RandomBelow(random, 4); i > 0 && !bench.Level().LevelWon(); --i) {
    QuitAndRetry(bench);
    bench.Step(RandomBelow(random, 300));
    PlayHastily(bench, random);
  }
  if (RandomBelow(random, 8) == 0) return;  // leaves the level while pieces are moving
  if (!bench.Level().LevelWon()) {
    RestartLevel(bench);
    Play(bench, random, 20);
  }
  if (!testing::Test::HasFailure()) ExpectCanBeWon(bench);
  if (!bench.Level().LevelWon()) return;
  EXPECT_TRUE(bench.StepUntil([&] { return bench.Level().Phase() == LevelPhase::Skippable; }));
  bench.Step(RandomBelow(random, 900));
  if (RandomBelow(random, 4) == 0) PauseAndResume();
  LevelBuilder::Instance()->TapToSkip();
  const int score = bench.Score();
  bench.Step(200);
  EXPECT_EQ(bench.Score(), score) << "the score must not change after the win dialog has opened";
  EXPECT_EQ(bench.Level().Phase(), LevelPhase::WinDialogShown);
}

TEST_P(Soak, KeepsRandomBoardsConsistent) {
  const unsigned boards = IsLongRun() ? 10'000 : 6, step = IsLongRun() ? ShardCount : 1;
  const int failures = engine::ReportedFailureCount();
  for (unsigned seed = 1 + unsigned(GetParam()); seed <= boards && !HasFailure(); seed += step) {
    PlayRandomLevel(seed);
    EXPECT_EQ(engine::ReportedFailureCount(), failures) << "seed " << seed;
  }
}

// --- Repeatability ---

// An attempt depends only on its level, its seed, its taps and the shape of the window: new pieces fall from
// behind the upper panel, so the time until they land depends on its position.
TEST_P(Soak, GivesTheSameBoardsForTheSameTaps) {
  for (const int levelNo : {9, 24}) {
    std::vector<uint64_t> states[2];
    for (auto& run : states) {
      BoardFixture bench(*LoadLevelRecord(levelNo), levelNo, 7);
      Random random{7};
      run = Play(bench, random);
    }
    EXPECT_FALSE(states[0].empty());
    EXPECT_EQ(states[0], states[1]) << "level " << levelNo;
  }
}

}  // namespace
}  // namespace game
