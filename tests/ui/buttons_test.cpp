// How buttons react to taps, drags and cancelled touches.
#include <gtest/gtest.h>

#include "engine/template.h"
#include "support/finger.h"
#include "ui/event_based_sprite_button.h"
#include "ui/sprite_button_listener.h"

namespace game {
namespace {

int clicks = 0;

class Clicked : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override {
    fields.Action("Click", [] { ++clicks; });
  }
};
const engine::Register<Clicked> registered{"ButtonsTestClicked"};

constexpr const char* scene = R"({ "name": "scene", "components": { "ButtonsTestClicked": {} }, "children": [
  { "name": "Camera", "components": { "Camera": {}, "SpriteButtonListener": {} } },
  { "name": "Map", "tag": "SpriteButton", "at": [0, 2], "box": { "size": [2, 1] }, "sprite": {},
    "components": { "EventBasedSpriteButton": { "OnClick": "ButtonsTestClicked.Click" } } },
  { "name": "Dialog", "tag": "DialogSpriteButton", "at": [0, -2], "box": { "size": [2, 1] },
    "components": { "EventBasedSpriteButton": { "OnClick": "ButtonsTestClicked.Click" } } },
  { "name": "Sheet", "at": [0.8, 2], "box": {} },
  { "name": "List", "at": [3, 0], "components": { "ClipArea": { "Size": [1, 2] } }, "children": [
    { "name": "Row", "tag": "SpriteButton", "at": [0, 1], "box": {},
      "components": { "EventBasedButton": { "OnClick": "ButtonsTestClicked.Click" } } } ] }
]})";

class ButtonsTest : public testing::Test {
 protected:
  ButtonsTest() : root(engine::Template::FromText("scene", scene)->Instantiate()) { clicks = 0; }
  int TakeClicks() { return std::exchange(clicks, 0); }
  float Scale() { return map.Host().Scale().x; }

  engine::Loop loop;
  support::Finger finger;
  engine::Node& root;
  SpriteButton& map = *root.Find("Map")->Get<SpriteButton>();
};

TEST_F(ButtonsTest, AButtonShrinksWhenPressedAndClicksWhenReleased) {
  finger.Down({0, 2});
  EXPECT_FLOAT_EQ(Scale(), 0.94f);
  EXPECT_EQ(TakeClicks(), 0);
  finger.Move({0, 5});
  EXPECT_FLOAT_EQ(Scale(), 1);
  finger.Move({0, 2});
  finger.Up({0, 2});
  EXPECT_EQ(TakeClicks(), 1) << "a finger that returns to the button must click it";
  finger.Down({0, 2});
  finger.Up({0, 5});
  EXPECT_EQ(TakeClicks(), 0);
  finger.Tap({0, -2});
  EXPECT_EQ(TakeClicks(), 0) << "buttons of dialogs need an open dialog";
  finger.Tap({3, 0.8f});
  EXPECT_EQ(TakeClicks(), 1);
  finger.Tap({3, 1.2f});
  EXPECT_EQ(TakeClicks(), 0) << "the row is outside the visible part of its list";
  finger.Tap({0.8f, 2});
  EXPECT_EQ(TakeClicks(), 0) << "something covers the button";
}

TEST_F(ButtonsTest, ACancelledTouchOrADragReleasesTheButtonWithoutAClick) {
  finger.Down({0, 2});
  finger.Cancel();
  EXPECT_FLOAT_EQ(Scale(), 1);
  finger.Up({0, 2});
  finger.Down({0, 2});
  SpriteButtonListener::Instance()->InvalidateTouch();
  finger.Up({0, 2});
  finger.Down({0, 2});
  engine::Hold off = SpriteButtonListener::BlockClicks();
  finger.Up({0, 2});
  EXPECT_FLOAT_EQ(Scale(), 1);
  finger.Tap({0, 2});
  off.Release();
  finger.Down({0, 2});
  map.Host().Destroy();
  loop.Step();
  finger.Up({0, 2});
  EXPECT_EQ(TakeClicks(), 0);
}

TEST_F(ButtonsTest, ADisabledButtonNeitherShrinksNorClicks) {
  map.DisableButton(true);
  finger.Down({0, 2});
  EXPECT_FLOAT_EQ(Scale(), 1);
  finger.Up({0, 2});
  EXPECT_EQ(TakeClicks(), 0);
  map.EnableButton();
  finger.Tap({0, 2});
  EXPECT_EQ(TakeClicks(), 1);
}

}  // namespace
}  // namespace game
