// Effects: number, positions and lifetime of the sparks.
#include "engine/effect.h"

#include <gtest/gtest.h>

#include "engine/loop.h"
#include "engine/tween.h"

namespace engine {
namespace {

class EffectTest : public testing::Test {
 protected:
  void Steps(int count) {
    for (int i = 0; i < count; ++i) loop.Step();
  }
  Effect& Make(const char* text) {
    kind = EffectKind::FromText(text);
    Effect& effect = node.Add<Effect>();
    effect.Kind = &kind;
    loop.Step();
    return effect;
  }
  Loop loop;
  Node& node = Node::Make("node");
  EffectKind kind;
};

TEST_F(EffectTest, BurstsCanBeDoubledAndTheLastSparkEndsTheEffect) {
  Effect& effect = Make(
      R"({"Chips": {"pictures": ["effects/star"], "bursts": [5, [0.1, 3]], "life": 0.2, "painted": true}})");
  for (float factor : {1.0f, 2.0f, 1.0f}) {
    effect.Count = factor;
    effect.Color = {1, 0, 0, 1};
    effect.Play();
    EXPECT_EQ(effect.Sparks().size(), 5 * factor);
    EXPECT_EQ(effect.Sparks()[0].Color, effect.Color);
    Steps(6);
    EXPECT_EQ(effect.Sparks().size(), 8 * factor);
    Steps(11);
    EXPECT_TRUE(effect.IsPlaying());
    Steps(1);
    EXPECT_FALSE(effect.IsPlaying());
  }
}

TEST_F(EffectTest, ABurstIsVisibleInTheFrameInWhichItStarts) {
  // A tween's callback plays an existing effect and one that it has just created. The loop updates the new
  // effect only from the next frame on.
  Effect& old = Make(R"({"Chips": {"pictures": ["effects/star"], "bursts": [5], "life": 0.1}})");
  Effect* made = nullptr;
  CallLater(StepSeconds, [&] {
    made = &node.Add<Effect>();
    made->Kind = &kind;
    for (Effect* effect : {&old, made}) effect->Play(), effect->Play();
  });
  while (!made) loop.Step();
  for (int i = 0; i < 6; ++i, loop.Step())
    for (Effect* effect : {&old, made}) EXPECT_EQ(effect->Sparks().size(), 5u) << "step " << i;
  EXPECT_FALSE(old.IsPlaying() || made->IsPlaying());
}

TEST_F(EffectTest, StreamsContinueUntilTheyAreStopped) {
  Effect& effect = Make(R"({"Smoke": {"pictures": ["effects/star"], "rate": 60, "life": 0.1, "stays": true},
                            "Glow": {"pictures": ["effects/star"], "bursts": [1], "again": 0.05, "life": 0.05}})");
  effect.SetPartEmitting("Glow", false);
  effect.Play();
  for (int i = 0; i < 60; ++i) {
    node.SetPosition(node.Position() + Vec3(0.5f, 0, 0));
    loop.Step();
  }
  ASSERT_EQ(effect.Sparks().size(), 6u);
  for (int i = 0; i < 6; ++i) EXPECT_NEAR(effect.Sparks()[size_t(i)].Center.x, 27.5f + 0.5f * float(i), 1e-3);
  effect.SetPartEmitting("Glow", true);
  Steps(1);
  EXPECT_NEAR(effect.Sparks().size(), 7, 1);
  effect.Stop();
  EXPECT_TRUE(effect.IsPlaying());
  Steps(6);
  EXPECT_FALSE(effect.IsPlaying());
  effect.Play();
  Steps(1);
  effect.Clear();
  EXPECT_FALSE(effect.IsPlaying());
}

TEST_F(EffectTest, AShadowHasTheSameSparksAsItsObject) {
  Effect& effect = Make(R"({
    "Chips": {"pictures": ["effects/star"], "bursts": [[0, 5, 9]], "life": [0.5, 1], "speed": [1, 3], "pull": [0, -9], "drag": 1,
              "size": [0.1, 0.3], "turn": [0, 360], "spin": [-90, 90]},
    "Shadow": {"like": "Chips", "at": [0.5, -1], "colors": ["#00000040"]}})");
  effect.Play();
  Steps(20);
  const std::vector<Effect::SparkQuad> sparks = effect.Sparks();
  ASSERT_GE(sparks.size(), 10u);
  const size_t half = sparks.size() / 2;
  for (size_t i = 0; i < half; ++i) {
    EXPECT_NEAR(sparks[i].Center.x + 0.5f, sparks[half + i].Center.x, 1e-5);
    EXPECT_EQ(sparks[i].Right, sparks[half + i].Right);
  }
  EXPECT_NE(sparks[0].Center, sparks[1].Center);
}

}  // namespace
}  // namespace engine
