// How collected pieces fly to their goal.
#include <gtest/gtest.h>

#include <map>

#include "board/cell.h"
#include "engine/node.h"
#include "play/collect_animation.h"
#include "play/tessary_top_panel.h"
#include "shell/object_pool.h"
#include "support/board_fixture.h"

namespace game {
namespace {

std::vector<CollectAnimation*> Flights() {
  return ObjectPool::Current().Host().GetAllInChildren<CollectAnimation>();
}

TEST(CollectAnimation, StartsWithTheColumnNearestToTheGoal) {
  BoardFixture bench({.Board = "b r r b\nr r b y", .Goals = {{"redcubegoal", 50}, {"duckgoal", 1}}});
  // The goal of the red cubes is on the right, next to the duck goal, so the rightmost column takes off
  // first.
  bench.Tap(1, 0);
  // For each red cube: the number of columns that take off before its own, and of cubes below it.
  using Cubes = std::map<std::string, std::pair<int, int>>;
  Cubes delays;
  for (const CollectAnimation* flight : Flights())
    delays[flight->ReferencedCell->ToString()] = {flight->XDelay, flight->YDelay};
  const auto at = [&](int x, int y) { return bench.Cell(x, y).ToString(); };
  EXPECT_EQ(delays, (Cubes{{at(2, 1), {0, 0}}, {at(1, 0), {1, 0}}, {at(1, 1), {1, 1}}, {at(0, 0), {2, 0}}}));

  const auto& panel = *engine::Loop::Instance()->FindFirst<TessaryTopPanel>();
  engine::Vec3 end{0, 0, 0};
  while (!Flights().empty()) {
    end = Flights().back()->Host().WorldPosition();
    bench.Step();
  }
  EXPECT_LT(engine::Length(end - panel.GoalImage(1).WorldPosition()), 0.1f);
  EXPECT_EQ(bench.Goals(), "Duck 1, SolidColor2 46");
}

}  // namespace
}  // namespace game
