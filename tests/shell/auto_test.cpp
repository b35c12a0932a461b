// Scripted animations: where they are at each step, and how they end.
#include "shell/auto.h"

#include <gtest/gtest.h>

#include "engine/loop.h"
#include "shell/task.h"

namespace game {
namespace {

using engine::Vec3;

class AutoTest : public testing::Test {
 protected:
  void Steps(int count) {
    for (int i = 0; i < count; ++i) loop.Step();
  }
  engine::Loop loop;
  engine::Node& node = engine::Node::Make("node");
};

TEST_F(AutoTest, TheFirstStepMovesAndTheLastLandsExactly) {
  node.SetPosition(Vec3(2, 0, 0));
  auto running = StartTask(Auto::MoveTo(node, Vec3(6, 0, 0), 4 / 60.0f));
  for (float x : {3, 4, 5, 6}) {
    EXPECT_NEAR(node.Position().x, x, 1e-4);
    EXPECT_TRUE(running.Running());
    Steps(1);
  }
  EXPECT_EQ(node.Position().x, 6);
  EXPECT_FALSE(running.Running());
  StartTask(Auto::MoveFrom(node, Vec3(0, 0, 0), 0.1f, AutoEaseType::BackOut));
  Steps(4);
  EXPECT_GT(node.Position().x, 6);
  Steps(3);
  EXPECT_EQ(node.Position().x, 6);
}

TEST_F(AutoTest, CurvesRunInTheWorldAndEndQuietlyWithTheirNode) {
  engine::Node& child = engine::Node::Make("child", &node);
  node.SetPosition(Vec3(5, 5, 0));
  StartTask(Auto::CurveToGlobal(child, Vec3(5, 0, 0), Vec3(0, 0, 0), 4 / 60.0f, AutoEaseType::Linear));
  Steps(1);
  EXPECT_NEAR(child.WorldPosition().x, 3.75f, 1e-4);
  EXPECT_NEAR(child.WorldPosition().y, 1.25f, 1e-4);
  Steps(3);
  EXPECT_EQ(child.WorldPosition(), Vec3(0, 0, 0));
  auto shaking = StartTask(Auto::Shake(child, 0.5f, 1));
  EXPECT_NE(child.WorldPosition(), Vec3(0, 0, 0));
  child.Destroy();
  Steps(2);
  EXPECT_FALSE(shaking.Running());
}

TEST_F(AutoTest, WavesSwingByGameTime) {
  for (float expected : {5, 10, 5, 0, 5}) {
    EXPECT_NEAR(Auto::Wave(2, 0, 10), expected, 1e-3);
    EXPECT_NEAR(Auto::Wave(2, 0, 10, 0.5f), 10 - expected, 1e-3);
    Steps(30);
  }
}

TEST(AutoEase, NumbersNameTheEases) {
  EXPECT_EQ(AutoEase::FromType(AutoEaseType(19)), AutoEase::Linear);
  EXPECT_EQ(AutoEase::FromType(AutoEaseType(-1)), AutoEase::Linear);
  EXPECT_EQ(AutoEase::FromType(AutoEaseType::ElasticInOut), AutoEase::ElasticInOut);
  struct Case {
    AutoEaseType Type;
    float At, Value;
  };
  for (const Case& c : std::initializer_list<Case>{{AutoEaseType::ExpoIn, 0, 1 / 1024.0f},
                                                   {AutoEaseType::ExpoOut, 1, 1 - 1 / 1024.0f},
                                                   {AutoEaseType::ExpoInOut, 0.5f, 0.5f},
                                                   {AutoEaseType::SineOut, 0.5f, 0.70710678f},
                                                   {AutoEaseType::BackIn, 0.5f, -0.0876975f},
                                                   {AutoEaseType::ElasticOut, 0.15f, 1.35355f},
                                                   {AutoEaseType::CubeInOut, 0.75f, 0.9375f}})
    EXPECT_NEAR(AutoEase::FromType(c.Type)(c.At), c.Value, 1e-4) << int(c.Type);
}

}  // namespace
}  // namespace game
