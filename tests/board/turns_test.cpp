// What a tap does to a board.
#include <gtest/gtest.h>

#include <algorithm>

#include "board/level.h"
#include "board/tessary_grid.h"
#include "engine/guard.h"
#include "support/board_bench.h"

namespace game {
namespace {

class TurnsTest : public testing::Test {
 protected:
  ~TurnsTest() override { EXPECT_EQ(engine::ReportedFailures(), _failures); }

 private:
  const int _failures = engine::ReportedFailures();
};

TEST_F(TurnsTest, AGroupGoesAndWhatIsAboveFalls) {
  BoardBench bench({.Board = "y b g\n"
                             "r r b\n"
                             "b r y\n"});
  bench.Tap(1, 1);
  EXPECT_EQ(bench.MovesLeft(), 19);
  bench.StepUntilCalm();
  EXPECT_EQ(bench.Board(),
            "- - g\n"
            "y - b\n"
            "b b y");
  EXPECT_EQ(bench.Score(), 30);
  EXPECT_EQ(bench.Holds(), "");
  bench.Tap(2, 0);  // a lone cube costs nothing
  EXPECT_EQ(bench.MovesLeft(), 19);
}

TEST_F(TurnsTest, ABoardWithoutAMoveIsShuffled) {
  BoardBench bench({.Board = "y r y\n"
                             "b g b\n"
                             "r y r\n"});
  bench.Step(60);
  bench.StepUntilCalm();
  std::vector<MatchGroup> groups;
  bench.Level().CurrentGrid->PopulateAllMatchesIntoList(groups);
  EXPECT_TRUE(std::any_of(groups.begin(), groups.end(), [](const MatchGroup& group) {
    return group.CanMatchExplode;
  })) << bench.Board();
  EXPECT_EQ(bench.MovesLeft(), 20);
}

}  // namespace
}  // namespace game
