// Small animations of pieces and panels.
#include <gtest/gtest.h>

#include "board/cell.h"
#include "engine/loop.h"
#include "items/item.h"
#include "play/bounce_on_fall.h"
#include "play/shake_animation.h"
#include "play/swap_animation.h"
#include "support/board_fixture.h"

namespace game {
namespace {

using engine::Vec3;

// The second shake starts while the first one is still moving the panel.
TEST(ShakeAnimation, EndsWhereItBegan) {
  engine::Loop loop;
  engine::Node& panel = engine::Node::Make("Panel");
  panel.SetPosition({1, 2, 3});
  using enum ShakeAnimation::Direction;
  ShakeAnimation::Shake(panel, 0.2f, 0.3f, 0, Y);
  for (int i = 0; i < 30; ++i) {
    loop.Step(false);
    EXPECT_EQ(panel.Position().x, 1);
    if (i == 5) ShakeAnimation::Shake(panel, 0.2f, 0.3f, 0, Y);
    if (i < 5) EXPECT_LE(panel.Position().y, 2);
  }
  EXPECT_EQ(panel.Position(), Vec3(1, 2, 3));
  EXPECT_FALSE(panel.Get<ShakeAnimation>());
}

TEST(BounceOnFall, ComesToRestEvenIfABounceIsInterrupted) {
  engine::Loop loop;
  engine::Node& pictures = engine::Node::Make("Visuals");
  auto& bounce = pictures.Add<BounceOnFall>();
  for (const int frames : {5, 30}) {
    bounce.EndFall(30);
    for (int i = 0; i < frames; ++i) loop.Step(false);
  }
  EXPECT_EQ(pictures.Position(), Vec3(0, 0, 0));
}

TEST(SwapAnimation, SwapsPiecesImmediatelyAndMovesTheirPictures) {
  BoardFixture bench({.Board = "y r r\nb g g"});
  Item& rising = *bench.ItemAt(0, 0);
  auto& swap = rising.Host().Add<SwapAnimation>();
  swap.Swap(*bench.ItemAt(0, 1));
  EXPECT_EQ(bench.Board(), "b r r\ny g g");
  EXPECT_FALSE(bench.Cell(0, 0).CanItemsFallInside());
  bench.Step(30);
  EXPECT_FALSE(swap.Running());
  EXPECT_EQ(rising.Host().WorldPosition(), bench.Cell(0, 1).GetFrozenPosition());
  EXPECT_EQ(bench.ActiveHolds(), "");
}

}  // namespace
}  // namespace game
