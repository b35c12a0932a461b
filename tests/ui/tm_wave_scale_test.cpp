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

  void Step(int count = 1) {
    for (int i = 0; i < count; ++i) Running.Step();
  }
  void StepUntil(float secondsSinceStart) {
    while (Running.Now() < double(secondsSinceStart)) Step();
  }
};

// Each letter grows for 0.3 s. The next one starts 0.03 s after it, and spaces count as letters.
TEST_F(WaveScaleTest, LettersGrowOneAfterAnotherAndEndInTheirUsualPlaces) {
  const std::string text = Text.Text();
  ASSERT_EQ(Text.Poses.size(), text.size());
  for (const auto& pose : Text.Poses) EXPECT_EQ(pose.Scale, 0);
  const size_t last = text.size() - 1;
  const float lastStartsAt = 0.03f * float(last), lastEndsAt = lastStartsAt + 0.3f;
  StepUntil(lastStartsAt - 0.01f);
  EXPECT_GT(Text.Poses[0].Scale, 1) << "a letter must overshoot its size";
  EXPECT_EQ(Text.Poses[last].Scale, 0);
  StepUntil(lastEndsAt - 0.01f);
  ASSERT_EQ(Text.Poses.size(), text.size());
  EXPECT_EQ(Text.Poses[last - 1].Scale, 1);
  EXPECT_NE(Text.Poses[last].Scale, 1);
  StepUntil(lastEndsAt);
  EXPECT_TRUE(Text.Poses.empty()) << "the animation has ended";
}

TEST_F(WaveScaleTest, TheAnimationCanRestartAndContinuesWithANewText) {
  Step(60);
  ASSERT_TRUE(Text.Poses.empty());
  engine::FindAction(Title, "TM_WaveScale.Animate")();
  Step(30);
  const std::string text = "Another text, and a longer one";
  Text.SetText(text);
  Step();
  ASSERT_EQ(Text.Poses.size(), text.size());
  EXPECT_EQ(Text.Poses.back().Scale, 0);
  Step(60);
  EXPECT_TRUE(Text.Poses.empty());
}

TEST_F(WaveScaleTest, LettersRestOnTheCurveUntilTheTextChanges) {
  TM_WaveScale& wave = *Title.Get<TM_WaveScale>();
  wave.CurveScale = 0.5f;
  Text.SetText("-------");  // seven letters of the same width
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
