#include "play/auto.h"

#include <gtest/gtest.h>

#include "engine/loop.h"
#include "shell/task.h"

namespace game {
namespace {

using engine::Vec3;

TEST(AutoTest, MovesInWorldSpaceAndStopsWhenTheNodeIsDestroyed) {
  engine::Loop loop;
  engine::Node& node = engine::Node::Make("node");
  engine::Node& child = engine::Node::Make("child", &node);
  node.SetPosition(Vec3(5, 5, 0));
  const auto fly = [&](float seconds) {
    return StartTask(Auto::CurveToGlobal(child, Vec3(5, 0, 0), Vec3(0, 0, 0), seconds, engine::Ease::Linear));
  };
  fly(4 / 60.0f);
  loop.Step();
  EXPECT_NEAR(child.WorldPosition().x, 3.75f, 1e-4);
  EXPECT_NEAR(child.WorldPosition().y, 1.25f, 1e-4);
  for (int i = 0; i < 3; ++i) loop.Step();
  EXPECT_EQ(child.WorldPosition(), Vec3(0, 0, 0));
  auto flying = fly(1);
  child.Destroy();
  for (int i = 0; i < 2; ++i) loop.Step();
  EXPECT_FALSE(flying.Running());
}

}  // namespace
}  // namespace game
