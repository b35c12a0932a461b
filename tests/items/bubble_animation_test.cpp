#include "items/bubble_animation.h"

#include <gtest/gtest.h>

#include "board/cell.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "items/bubble_controller.h"
#include "support/board_fixture.h"

namespace game {
namespace {

TEST(BubbleAnimationTest, PutsAThrownBubbleIntoItsReservedCell) {
  BoardFixture bench({.Board = "y y b\n"
                               "r b b"});
  Cell& target = bench.Cell(2, 1);
  target.AddBubble(true);
  EXPECT_FALSE(BubbleController::CanTakeBubble(target));
  engine::Node& flight = engine::Template::FromText("Throw", R"({
    "components": { "BubbleAnimation": { "Bubble": "Container/Bubble", "BubbleContainer": "Container" } },
    "children": [{ "name": "Container", "children": [{ "name": "Bubble", "sprite": { "picture": "items/bubble" } }] }]
  })")
                             ->Instantiate();
  int thrown = 0;
  flight.Get<BubbleAnimation>()->Prepare(bench.Cell(0, 0), target, false, [&] { ++thrown; });
  bench.Step(11);
  EXPECT_EQ(thrown, 1);
  bench.Step(20);  // just before the bubble arrives
  EXPECT_FALSE(target.HasBubble);
  bench.Step(3);
  EXPECT_TRUE(target.HasBubble);
  const engine::Node& shown = target.BubbleSpriteRenderer->Host();
  EXPECT_GT(shown.Order, 1500) << "a new bubble must be in front of all others";
  bench.Step(20);
  EXPECT_EQ(shown.Order, 1500);
  EXPECT_EQ(shown.Scale(), engine::Vec3(1, 1, 1));
  EXPECT_EQ(BubbleController::Instance()->BubbleCount, 1);
}

// The controller lists the free cells once per frame, but soap may put a bubble into one of them in the same
// frame.
TEST(BubbleControllerTest, NeverReturnsACellThatAlreadyHasABubble) {
  BoardFixture bench({.Board = "y r b g"});
  ASSERT_TRUE(BubbleController::Instance()->GetRandomCell());
  for (int x = 0; x < 4; ++x) bench.Cell(x, 0).AddBubble(true);
  EXPECT_FALSE(BubbleController::Instance()->GetRandomCell());
}

}  // namespace
}  // namespace game
