// Effects: number, positions and lifetime of the sparks.
#include "engine/effect.h"

#include <gtest/gtest.h>

#include "engine/loop.h"
#include "engine/tween.h"
#include "support/game_time.h"

namespace engine {
namespace {

using support::Advance;

class EffectTest : public testing::Test {
 protected:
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
    Advance(0.1);
    EXPECT_EQ(effect.Sparks().size(), (5 + 3) * factor);
    Advance(0.2 - StepSeconds);
    EXPECT_TRUE(effect.IsPlaying());
    loop.Step();
    EXPECT_FALSE(effect.IsPlaying());
  }
}

TEST_F(EffectTest, ABurstIsVisibleInTheFrameInWhichItStarts) {
  // A tween's callback plays an existing effect and one that it has just created. The loop updates the new
  // effect only from the next frame on. Playing an effect twice in a frame must not double its sparks.
  Effect& old = Make(R"({"Chips": {"pictures": ["effects/star"], "bursts": [5], "life": 0.1}})");
  Effect* made = nullptr;
  CallLater(nullptr, StepSeconds, [&] {
    made = &node.Add<Effect>();
    made->Kind = &kind;
    for (Effect* effect : {&old, made}) effect->Play(), effect->Play();
  });
  for (int i = 0; i < 10 && !made; ++i) loop.Step();
  ASSERT_TRUE(made);
  constexpr int stepsOfLife = 6;  // 0.1 seconds
  for (int i = 0; i < stepsOfLife; ++i, loop.Step())
    for (Effect* effect : {&old, made}) EXPECT_EQ(effect->Sparks().size(), 5u) << "step " << i;
  EXPECT_FALSE(old.IsPlaying() || made->IsPlaying());
}

// Emits a spark in each frame. The spark stays where it is, and lives for six frames.
constexpr const char* smoke =
    R"({"Smoke": {"pictures": ["effects/star"], "rate": 60, "life": 0.1, "stays": true}})";

TEST_F(EffectTest, AStreamLeavesItsSparksAlongThePathOfTheNode) {
  Effect& effect = Make(smoke);
  effect.Play();
  std::vector<float> path;
  for (int i = 0; i < 60; ++i) {
    node.SetPosition(node.Position() + Vec3(0.5f, 0, 0));
    path.push_back(node.Position().x);
    loop.Step();
  }
  const std::vector<Effect::SparkQuad> sparks = effect.Sparks();
  ASSERT_EQ(sparks.size(), 6u);
  for (size_t i = 0; i < 6; ++i) EXPECT_NEAR(sparks[i].Center.x, path[path.size() - 6 + i], 1e-3);
}

TEST_F(EffectTest, AStoppedStreamEndsWithItsLastSparkAndAClearedOneAtOnce) {
  Effect& effect = Make(smoke);
  effect.Play();
  Advance(1);
  effect.Stop();
  EXPECT_TRUE(effect.IsPlaying());
  Advance(0.1);
  EXPECT_FALSE(effect.IsPlaying());

  effect.Play();
  loop.Step();
  EXPECT_TRUE(effect.IsPlaying());
  effect.Clear();
  EXPECT_FALSE(effect.IsPlaying());
}

TEST_F(EffectTest, APartStaysHiddenUntilTheEffectIsDeactivated) {
  Effect& effect = Make(R"({"Smoke": {"pictures": ["effects/star"], "rate": 60, "life": 0.1},
                            "Glow": {"pictures": ["effects/star"], "bursts": [1], "again": 0.05, "life": 0.05}})");
  effect.HidePart("Glow");
  effect.Play();
  Advance(0.2);
  EXPECT_EQ(effect.Sparks().size(), 6u) << "only smoke";
  for (const bool enabled : {false, true}) effect.SetEnabled(enabled);
  effect.Play();
  Advance(0.2);
  EXPECT_EQ(effect.Sparks().size(), 6u + 1) << "smoke and one glow";
}

TEST_F(EffectTest, AShadowHasTheSameSparksAsItsObject) {
  Effect& effect = Make(R"({
    "Chips": {"pictures": ["effects/star"], "bursts": [[0, 5, 9]], "life": [0.5, 1], "speed": [1, 3], "pull": [0, -9], "drag": 1,
              "size": [0.1, 0.3], "turn": [0, 360], "spin": [-90, 90]},
    "Shadow": {"like": "Chips", "at": [0.5, -1], "colors": ["#00000040"]}})");
  effect.Play();
  Advance(0.3);
  const std::vector<Effect::SparkQuad> sparks = effect.Sparks();
  const size_t count = sparks.size() / 2;  // the shadows follow after all chips
  ASSERT_GE(count, 5u);
  for (size_t i = 0; i < count; ++i) {
    const Effect::SparkQuad &chip = sparks[i], &shadow = sparks[count + i];
    EXPECT_NEAR(shadow.Center.x, chip.Center.x + 0.5f, 1e-5);
    EXPECT_EQ(shadow.Right, chip.Right);
  }
  EXPECT_NE(sparks[0].Center, sparks[1].Center);
}

}  // namespace
}  // namespace engine
