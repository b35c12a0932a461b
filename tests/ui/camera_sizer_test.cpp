// Tests how the camera adapts to screens of different shapes.
#include <gtest/gtest.h>

#include "engine/camera.h"
#include "engine/loop.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "shell/camera_helper.h"
#include "shell/config_service.h"
#include "ui/camera_sizer.h"

namespace game {
namespace {

constexpr const char* scene = R"({ "name": "scene", "children": [
  { "name": "Camera", "components": { "Camera": {}, "CameraSizer": {
    "TopPanel": "../Top", "CenterPanel": "../Center", "BottomPanel": "../Bottom" } } },
  { "name": "Top", "at": [0, 0, 4] }, { "name": "Center" }, { "name": "Bottom" }
]})";

TEST(CameraSizerTest, FitsTheWidthOfTheBoardOnEveryScreen) {
  struct Case {
    engine::PixelSize Screen;
    float Width, Height, Panels;
    bool IsIpad;
  };
  for (const Case& shape : {Case{{1080, 1920}, 7, 12.444f, 1, false}, Case{{1080, 2160}, 7, 14, 1, false},
                            Case{{1536, 2048}, 8.625f, 11.5f, 1.232f, true}}) {
    engine::Loop loop;
    engine::Node& root = engine::Template::FromText("scene", scene)->Instantiate();
    engine::Camera::SetWindowSize(shape.Screen);  // the window is resized
    loop.Step();
    EXPECT_NEAR(CameraHelper->Width, shape.Width, 0.001f);
    EXPECT_NEAR(CameraHelper->Height, shape.Height, 0.001f);
    EXPECT_EQ(CameraHelper->IsIpad, shape.IsIpad);
    EXPECT_NEAR(root.Find("Top")->Scale().x, shape.Panels, 0.001f);
    EXPECT_NEAR(root.Find("Top")->Position().y, shape.Height / 2 - 0.75f * shape.Panels, 0.001f);
    EXPECT_FLOAT_EQ(root.Find("Top")->Position().z, 4);
    EXPECT_NEAR(root.Find("Center")->Position().y, 0, 0.001f);
    EXPECT_NEAR(root.Find("Bottom")->Position().y, 0.75f * shape.Panels - shape.Height / 2, 0.001f);
  }
}

TEST(CameraSizerTest, KeepsPanelsAndBoardClearOfCoveredAreas) {
  engine::Loop loop;
  engine::Camera::SetWindowSize({1080, 2400});
  ConfigService::ScreenOffsetYFactor = 0.05f;
  ConfigService::BottomOffsetYFactor = 0.02f;
  engine::Node& root = engine::Template::FromText("scene", scene)->Instantiate();
  const float half = 7 * 20.0f / 9 / 2, top = half * 0.9f, bottom = -half * 0.98f;
  EXPECT_NEAR(root.Find("Top")->Position().y, top - 0.75f, 0.001f);
  EXPECT_NEAR(root.Find("Bottom")->Position().y, bottom + 0.75f, 0.001f);
  EXPECT_NEAR(root.Find("Center")->Position().y, (top + bottom) / 2, 0.001f);
  engine::Camera::SetWindowSize({1080, 1920});
  loop.Step();
  EXPECT_GE(CameraHelper->Height * 0.94f, 7 + 2 * 1.5f) << "the board must still fit between the panels";
}

TEST(CameraSizerTest, KeepsTheBoardClearOfABanner) {
  for (const engine::PixelSize screen : {engine::PixelSize{1080, 1920}, {1536, 2048}}) {
    engine::Loop loop;
    engine::Camera::SetWindowSize(screen);
    ConfigService::BannerHeight = 1.23f;
    engine::Node& root = engine::Template::FromText("scene", scene)->Instantiate();
    const engine::Node& bar = *root.Find("Bottom");
    const float halfBar = 0.75f * bar.Scale().y, board = root.Find("Center")->Position().y;
    EXPECT_NEAR(bar.Position().y - halfBar, CameraHelper->Bottom.y + 1.23f, 0.001f);
    EXPECT_LE(bar.Position().y + halfBar, board - 3.5f);
    EXPECT_GE(root.Find("Top")->Position().y - halfBar, board + 3.5f);
  }
}

// Tries all aspect ratios from 2:5 to 12:5, with the panels of a level.
TEST(CameraSizerTest, PutsNoCellUnderAPanelOnAnyScreen) {
  constexpr const char* level = R"({ "name": "level", "children": [
    { "name": "Camera", "components": { "Camera": {}, "CameraSizer": {
      "DesiredWidth": 9.46, "HeightOfTopPanel": 2.03, "HeightOfBottomPanel": 2.03,
      "TopPanel": "../Top", "CenterPanel": "../Center", "BottomPanel": "../Bottom", "Grounds": ["../Top/Ground"] } } },
    { "name": "Top", "children": [{ "name": "Ground", "sprite": { "size": [9.5, 2] } }] },
    { "name": "Center" }, { "name": "Bottom" } ]})";
  constexpr float halfBoard = 9.46f / 2, halfPanel = 2.03f / 2;
  for (const float covered : {0.0f, 0.05f})
    for (const float banner : {0.0f, 1.23f})
      for (int width = 400; width <= 2400; width += 50) {
        SCOPED_TRACE(testing::Message() << width << " × 1000, banner " << banner << ", covered " << covered);
        engine::Loop loop;
        engine::Camera::SetWindowSize({1080, 1920});
        ConfigService::ScreenOffsetYFactor = covered;
        ConfigService::BottomOffsetYFactor = covered;
        ConfigService::BannerHeight = banner;
        engine::Node& root = engine::Template::FromText("level", level)->Instantiate();
        engine::Camera::SetWindowSize({width, 1000});
        loop.Step();
        const engine::Node &top = *root.Find("Top"), &bottom = *root.Find("Bottom");
        const float scale = top.Scale().x, board = root.Find("Center")->Position().y;
        EXPECT_GE(top.Position().y - halfPanel * scale, board + halfBoard - 0.001f);
        EXPECT_LE(bottom.Position().y + halfPanel * scale, board - halfBoard + 0.001f);
        EXPECT_LE(scale, 1.2331f);
        EXPECT_GE(root.Find("Top/Ground")->Get<engine::Sprite>()->Size.x * scale, CameraHelper->Width);
      }
  engine::Camera::SetWindowSize({1080, 1920});
}

}  // namespace
}  // namespace game
