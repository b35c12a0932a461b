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
  const engine::Node& shown = target.BubbleSpriteRenderer->Host();
  const int usualOrder = shown.Order;
  int thrown = 0;
  flight.Get<BubbleAnimation>()->Prepare(bench.Cell(0, 0), target, false, [&] { ++thrown; });
  ASSERT_TRUE(bench.StepUntil([&] { return thrown > 0; }));
  float distance = 0;  // between the flying bubble and its cell
  ASSERT_TRUE(bench.StepUntil([&] {
    if (target.HasBubble) return true;
    distance = engine::Length(flight.Find("Container")->WorldPosition() - target.GetFrozenPosition());
    return false;
  }));
  EXPECT_LT(distance, 0.2f) << "the bubble must not appear before it has arrived";
  EXPECT_EQ(thrown, 1);
  EXPECT_GT(shown.Order, usualOrder) << "a new bubble must be in front of all others";
  EXPECT_TRUE(bench.StepUntil([&] { return shown.Order == usualOrder; }));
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
