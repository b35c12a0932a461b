// The groups that tutorials highlight in the first levels must exist, regardless of which pieces fall in from
// above and which cube of a group is tapped.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

#include "board/cell.h"
#include "board/level.h"
#include "board/tessary_grid.h"
#include "items/item.h"
#include "levels/item_catalogue.h"
#include "levels/level_record.h"
#include "play/tutorial_manager.h"
#include "support/board_fixture.h"

namespace game {
namespace {

using Place = std::pair<int, int>;
using Places = std::vector<Place>;

int SeedCount() { return std::getenv("BRISKLET_LONG") ? 100 : 5; }

Places GroupAt(const BoardFixture& bench, Place place) {
  const auto group = bench.Level().CurrentGrid->GetMatch(&bench.Cell(place.first, place.second));
  Places places;
  if (group)
    for (const Cell* cell : group->AllCells) places.push_back({cell->X, cell->Y});
  std::sort(places.begin(), places.end());
  return places;
}

Place SpecialItem(const BoardFixture& bench) {
  for (const Cell* cell : bench.Level().CurrentGrid->WalkOnExistings())
    if (cell->HasItem() && cell->CurrentItem()->IsSpecialItem()) return {cell->X, cell->Y};
  return {-1, -1};
}

void Tap(BoardFixture& bench, Place place) {
  bench.Tap(place.first, place.second);
  bench.StepUntilSettled();
}

struct Script {
  int LevelNo;
  std::vector<Places> Groups;             // their cells after the previous groups have been tapped
  ItemType CreatedItem = ItemType::None;  // special item that each group creates; tapped next
};

TEST(FirstLevels, HaveTheGroupsThatTheirTutorialsHighlight) {
  const Script scripts[] = {
      {1,
       {{{3, 3}, {3, 4}},
        {{2, 0}, {2, 1}, {3, 1}},
        {{0, 4}, {0, 5}, {0, 6}},
        {{0, 1}, {0, 2}},
        {{3, 0}, {4, 0}},
        {{5, 0}, {6, 0}},
        {{5, 3}, {6, 3}}}},
      {2,
       {{{2, 4}, {2, 5}, {3, 4}, {3, 5}, {3, 6}},
        {{0, 5}, {0, 6}, {0, 7}, {0, 8}, {1, 8}},
        {{5, 0}, {5, 2}, {6, 0}, {6, 1}, {6, 2}}},
       ItemType::Rocket},
      {3, {{{3, 4}, {3, 5}, {4, 4}, {4, 5}, {4, 6}, {5, 4}, {5, 5}}}, ItemType::Bomb},
      {4, {{{2, 4}, {2, 5}, {3, 4}, {3, 5}, {4, 4}, {4, 5}, {5, 4}, {5, 5}, {6, 4}}}, ItemType::DiscoBall},
  };
  for (const auto& [levelNo, groups, createdItem] : scripts)
    for (int seed = 1; seed <= SeedCount(); ++seed) {
      BoardFixture bench(*LoadLevelRecord(levelNo), levelNo, uint64_t(seed), true);
      for (const Places& group : groups) {
        ASSERT_EQ(GroupAt(bench, group[0]), group) << "level " << levelNo << ", seed " << seed << "\n"
                                                   << bench.Board();
        Tap(bench, group[size_t(seed) % group.size()]);
        if (createdItem == ItemType::None) continue;
        const Place special = SpecialItem(bench);
        ASSERT_EQ(bench.ItemAt(special.first, special.second)->GetItemType(), createdItem);
        Tap(bench, special);
      }
      if (levelNo > 2) {
        bench.Step(2);
        EXPECT_FALSE(TutorialManager::TutorialActive()) << "level " << levelNo;
        continue;
      }
      for (const Goal& goal : bench.Level().Goals)
        EXPECT_GT(goal.Count, 0) << "level " << levelNo << " still needs open goals to explain";
      bench.Step(60);
      TutorialManager::Instance()->ContinueClicked();
      bench.Step(2);
      EXPECT_FALSE(TutorialManager::TutorialActive()) << "level " << levelNo;
      EXPECT_EQ(bench.ActiveHolds(), "");
    }
}

TEST(FirstLevels, HaveThePiecesThatTheirTutorialsExplain) {
  const struct {
    int LevelNo, Columns;
    ItemType Type;
    std::vector<int> X, Y;
  } pieces[] = {
      {1, 7, ItemType::None, {}, {}},
      {2, 7, ItemType::None, {}, {}},
      {3, 9, ItemType::None, {}, {}},
      {4, 9, ItemType::None, {}, {}},
      {5, 9, ItemType::Rocket, {3}, {4}},
      {5, 9, ItemType::DiscoBall, {4}, {4}},
      {6, 9, ItemType::Balloon, {0, 1, 2, 3, 4, 5, 6, 7, 8}, {0, 1, 4, 5}},
      {9, 9, ItemType::Duck, {1, 4, 7}, {8}},
      {10, 9, ItemType::Balloon, {4}, {0}},
      {15, 7, ItemType::Bubble, {1, 2, 3, 4, 5}, {1, 2, 3, 4, 5}},
  };
  for (const auto& [levelNo, columns, type, xs, ys] : pieces) {
    const LevelMetaData level = *LoadLevelRecord(levelNo);
    EXPECT_EQ(level.Width, columns) << "level " << levelNo;
    for (int x : xs)
      for (int y : ys) {
        const CellMetaData& cell = level.CellList[level.CellIndex(x, y)];
        const bool isThere = type == ItemType::Bubble
                                 ? cell.BubbleCount > 0
                                 : AsItemType(TiledEditorId(cell.TiledObject->Id)) == type;
        EXPECT_TRUE(isThere) << "level " << levelNo << " at " << x << ", " << y;
      }
  }
}

}  // namespace
}  // namespace game
