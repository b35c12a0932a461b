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
constexpr engine::Vec2 MapButton{0, 2}, Beside{0, 5}, DialogButton{0, -2};
constexpr engine::Vec2 Edge{-0.98f, 2.48f}, CoveredPart{0.8f, 2};  // of the map's button
// The row reaches from y = 0.5 to 1.5, but the list ends at y = 1.
constexpr engine::Vec2 VisiblePartOfRow{3, 0.8f}, ClippedPartOfRow{3, 1.2f};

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
  finger.Down(MapButton);
  EXPECT_FLOAT_EQ(Scale(), 0.94f);
  EXPECT_EQ(TakeClicks(), 0);
  finger.Move(Beside);
  EXPECT_FLOAT_EQ(Scale(), 1);
  finger.Move(MapButton);
  finger.Up(MapButton);
  EXPECT_EQ(TakeClicks(), 1) << "a finger that returns to the button must click it";
  finger.Down(MapButton);
  finger.Up(Beside);
  EXPECT_EQ(TakeClicks(), 0);
  finger.Tap(Edge);
  EXPECT_EQ(TakeClicks(), 1) << "the button shrinks away from the finger";
}

TEST_F(ButtonsTest, OnlyAButtonThatCanBeReachedClicks) {
  finger.Tap(DialogButton);
  EXPECT_EQ(TakeClicks(), 0) << "buttons of dialogs need an open dialog";
  finger.Tap(VisiblePartOfRow);
  EXPECT_EQ(TakeClicks(), 1);
  finger.Tap(ClippedPartOfRow);
  EXPECT_EQ(TakeClicks(), 0) << "this part of the row is invisible";
  finger.Tap(CoveredPart);
  EXPECT_EQ(TakeClicks(), 0) << "something covers the button";
}

TEST_F(ButtonsTest, ACancelledTouchOrADragReleasesTheButtonWithoutAClick) {
  finger.Down(MapButton);
  finger.Cancel();
  EXPECT_FLOAT_EQ(Scale(), 1);
  finger.Up(MapButton);
  EXPECT_EQ(TakeClicks(), 0) << "the system has cancelled the touch";

  finger.Down(MapButton);
  SpriteButtonListener::Instance()->InvalidateTouch();
  finger.Up(MapButton);
  EXPECT_EQ(TakeClicks(), 0) << "the touch has become a drag";

  finger.Down(MapButton);
  engine::Hold off = SpriteButtonListener::BlockClicks();
  finger.Up(MapButton);
  EXPECT_FLOAT_EQ(Scale(), 1);
  finger.Tap(MapButton);
  off.Release();
  EXPECT_EQ(TakeClicks(), 0) << "clicks are blocked";

  finger.Down(MapButton);
  map.Host().Destroy();
  loop.Step();
  finger.Up(MapButton);
  EXPECT_EQ(TakeClicks(), 0) << "the button no longer exists";
}

TEST_F(ButtonsTest, ADisabledButtonNeitherShrinksNorClicks) {
  map.DisableButton(true);
  finger.Down(MapButton);
  EXPECT_FLOAT_EQ(Scale(), 1);
  finger.Up(MapButton);
  EXPECT_EQ(TakeClicks(), 0);
  map.EnableButton();
  finger.Tap(MapButton);
  EXPECT_EQ(TakeClicks(), 1);
}

}  // namespace
}  // namespace game
