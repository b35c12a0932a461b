#include "ui/tm_wave_scale.h"

#include <gtest/gtest.h>

#include "engine/fields.h"
#include "engine/label.h"
#include "engine/loop.h"
#include "engine/template.h"

namespace game {
namespace {

struct WaveScaleTest : testing::Test {
  engine::Loop Running;
  engine::Node& Title = engine::Template::FromText("Title", R"({
    "label": { "text": "Well done!" }, "components": { "TM_WaveScale": { "Plays": true, "CurveScale": 0 } } })")
                            ->Instantiate();
  engine::Label& Text = *Title.Get<engine::Label>();

  void Step(int count) {
    for (int i = 0; i < count; ++i) Running.Step();
  }
};

TEST_F(WaveScaleTest, LettersGrowOneAfterAnotherAndEndInTheirUsualPlaces) {
  ASSERT_EQ(Text.Poses.size(), 10u);
  for (const auto& pose : Text.Poses) EXPECT_EQ(pose.Scale, 0);
  Step(16);
  EXPECT_GT(Text.Poses[0].Scale, 1) << "a letter must overshoot its size";
  EXPECT_EQ(Text.Poses[9].Scale, 0) << "the last letter starts after 0.27 s: spaces count";
  Step(18);
  EXPECT_EQ(Text.Poses[8].Scale, 1);
  EXPECT_NE(Text.Poses[9].Scale, 1);
  Step(1);
  EXPECT_TRUE(Text.Poses.empty()) << "the animation takes 0.57 s";

  engine::FindAction(Title, "TM_WaveScale.Animate")();
  Step(30);
  Text.SetText("Another text, and a longer one");
  Step(1);
  ASSERT_EQ(Text.Poses.size(), 30u);
  EXPECT_EQ(Text.Poses[29].Scale, 0);
  Step(40);
  EXPECT_TRUE(Text.Poses.empty());
}

TEST_F(WaveScaleTest, LettersRestOnTheCurveUntilTheTextChanges) {
  TM_WaveScale& wave = *Title.Get<TM_WaveScale>();
  wave.CurveScale = 0.5f;
  Text.SetText("-------");
  wave.Animate();
  Step(60);
  ASSERT_EQ(Text.Poses.size(), 7u);
  EXPECT_NEAR(Text.Poses[3].Offset.y, 0, 0.01f) << "the middle of the text";
  EXPECT_GT(Text.Poses[1].Offset.y, 0.9f);
  EXPECT_NEAR(Text.Poses[1].Offset.y, Text.Poses[5].Offset.y, 0.01f);
  EXPECT_GT(Text.Poses[0].Angle, 45);
  EXPECT_NEAR(Text.Poses[0].Angle, -Text.Poses[6].Angle, 1);
  Text.SetText("------");
  EXPECT_TRUE(Text.Poses.empty());
}

}  // namespace
}  // namespace game
