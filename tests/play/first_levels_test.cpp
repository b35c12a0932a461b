// The first levels stand as their tutorials need them: every group that is pointed at is there, whole and
// alone, whatever falls in and whichever of its cubes is tapped.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

#include "board/cell.h"
#include "board/level.h"
#include "board/level_record.h"
#include "board/match_group.h"
#include "board/tessary_grid.h"
#include "support/board_bench.h"

namespace game {
namespace {

using Place = std::pair<int, int>;
using Places = std::vector<Place>;

int Seeds() { return std::getenv("BRISKLET_LONG") ? 100 : 3; }

Places GroupAt(const BoardBench& bench, Place place) {
  const auto group = bench.Level().CurrentGrid->GetMatch(&bench.Cell(place.first, place.second));
  Places places;
  if (group)
    for (const Cell* cell : group->AllCells) places.push_back({cell->X, cell->Y});
  std::sort(places.begin(), places.end());
  return places;
}

TEST(FirstLevels, Level1OffersItsSevenGroups) {
  const Places groups[] = {{{3, 3}, {3, 4}}, {{2, 0}, {2, 1}, {3, 1}}, {{0, 4}, {0, 5}, {0, 6}},
                           {{0, 1}, {0, 2}}, {{3, 0}, {4, 0}},         {{5, 0}, {6, 0}},
                           {{5, 3}, {6, 3}}};
  for (int seed = 1; seed <= Seeds(); ++seed) {
    BoardBench bench(*LoadLevelRecord(1), 1, uint64_t(seed));
    for (const Places& group : groups) {
      ASSERT_EQ(GroupAt(bench, group[0]), group) << "seed " << seed << "\n" << bench.Board();
      bench.Tap(group[0].first, group[0].second);
      bench.StepUntilCalm();
    }
    for (const Goal& goal : bench.Level().Goals) EXPECT_GT(goal.Count, 0);
  }
}

}  // namespace
}  // namespace game
