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

// Defaults of CameraSizer, in world units. The board is a square.
constexpr float BoardSize = 7, PanelHeight = 1.5f;

TEST(CameraSizerTest, FitsTheWidthOfTheBoardOnEveryScreen) {
  struct Case {
    const char* Name;
    engine::PixelSize Screen;
    float Width;  // of the visible part of the world
  };
  for (const Case& shape :
       {Case{"usual phone", {1080, 1920}, BoardSize}, Case{"long phone", {1080, 2160}, BoardSize},
        Case{"tablet", {1536, 2048}, 8.625f}}) {  // leaves room above and below the board
    SCOPED_TRACE(shape.Name);
    engine::Loop loop;
    engine::Node& root = engine::Template::FromText("scene", scene)->Instantiate();
    engine::Camera::SetWindowSize(shape.Screen);  // the window is resized
    loop.Step();
    const float height = shape.Width * float(shape.Screen.Height) / float(shape.Screen.Width);
    EXPECT_NEAR(CameraHelper->Width, shape.Width, 0.001f);
    EXPECT_NEAR(CameraHelper->Height, height, 0.001f);
    EXPECT_EQ(CameraHelper->IsIpad, shape.Width > BoardSize);

    const float panelScale = shape.Width / BoardSize;  // panels are as wide as the screen
    const float panelY = height / 2 - PanelHeight / 2 * panelScale;
    EXPECT_NEAR(root.Find("Top")->Scale().x, panelScale, 0.001f);
    EXPECT_NEAR(root.Find("Top")->Position().y, panelY, 0.001f);
    EXPECT_FLOAT_EQ(root.Find("Top")->Position().z, 4) << "the depth from the scene must not change";
    EXPECT_NEAR(root.Find("Center")->Position().y, 0, 0.001f);
    EXPECT_NEAR(root.Find("Bottom")->Position().y, -panelY, 0.001f);
  }
}

TEST(CameraSizerTest, KeepsPanelsAndBoardClearOfCoveredAreas) {
  constexpr float notch = 0.05f, systemBar = 0.02f;  // as parts of the screen's height
  engine::Loop loop;
  engine::Camera::SetWindowSize({1080, 2400});
  ConfigService::ScreenOffsetYFactor = notch;
  ConfigService::BottomOffsetYFactor = systemBar;
  engine::Node& root = engine::Template::FromText("scene", scene)->Instantiate();
  const float height = BoardSize * 2400 / 1080, top = height * (0.5f - notch);
  const float bottom = height * (systemBar / 2 - 0.5f);  // half of the system bar may be covered
  EXPECT_NEAR(root.Find("Top")->Position().y, top - PanelHeight / 2, 0.001f);
  EXPECT_NEAR(root.Find("Bottom")->Position().y, bottom + PanelHeight / 2, 0.001f);
  EXPECT_NEAR(root.Find("Center")->Position().y, (top + bottom) / 2, 0.001f);
  engine::Camera::SetWindowSize({1080, 1920});
  loop.Step();
  EXPECT_GE(CameraHelper->Height * (1 - notch - systemBar / 2), BoardSize + 2 * PanelHeight)
      << "the board must still fit between the panels";
}

TEST(CameraSizerTest, KeepsTheBoardClearOfABanner) {
  constexpr float banner = 1.23f;
  for (const engine::PixelSize screen : {engine::PixelSize{1080, 1920}, {1536, 2048}}) {
    engine::Loop loop;
    engine::Camera::SetWindowSize(screen);
    ConfigService::BannerHeight = banner;
    engine::Node& root = engine::Template::FromText("scene", scene)->Instantiate();
    const engine::Node& panel = *root.Find("Bottom");
    const float halfPanel = PanelHeight / 2 * panel.Scale().y, board = root.Find("Center")->Position().y;
    EXPECT_NEAR(panel.Position().y - halfPanel, CameraHelper->Bottom.y + banner, 0.001f);
    EXPECT_LE(panel.Position().y + halfPanel, board - BoardSize / 2);
    EXPECT_GE(root.Find("Top")->Position().y - halfPanel, board + BoardSize / 2);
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
        EXPECT_LE(scale, CameraSizer::MaxPanelScale + 0.0001f);
        EXPECT_GE(root.Find("Top/Ground")->Get<engine::Sprite>()->Size.x * scale, CameraHelper->Width);
      }
  engine::Camera::SetWindowSize({1080, 1920});
}

}  // namespace
}  // namespace game
