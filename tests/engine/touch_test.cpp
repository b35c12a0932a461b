// Finding the touchable box at a position, phases of a touch, and the back key.
#include <gtest/gtest.h>

#include "engine/collider.h"
#include "engine/loop.h"
#include "engine/template.h"
#include "engine/touch.h"

namespace engine {
namespace {

constexpr const char* boxTemplate = R"({ "name": "things", "children": [
  { "name": "map", "layer": "Map", "tag": "SpriteButton", "box": { "size": [4, 4] } },
  { "name": "dialog", "layer": "Dialogs", "tag": "DialogSpriteButton", "at": [1, 0], "box": { "size": [2, 2] } },
  { "name": "near", "at": [0, 1.8, -1], "box": { "size": [1, 0.4] } },
  { "name": "turned", "at": [8, 0], "turn": 45, "box": { "size": [2, 2] } },
  { "name": "edge-on", "at": [12, 0], "turn": [0, 90, 0], "box": {} },
  { "name": "big", "at": [20, 0], "scale": 2, "box": { "size": [1, 1], "offset": [1, 0] },
    "children": [ { "name": "inner", "at": [1, 0], "order": 50, "box": {} } ] }
]})";

TEST(BoxTest, TheFrontmostBoxAtAPointIsFound) {
  Loop loop;
  Template::FromText("things", boxTemplate)->Instantiate();
  const auto at = [](float x, float y) {
    BoxCollider* box = BoxCollider::At({x, y}, {"SpriteButton", "DialogSpriteButton", ""});
    return box ? box->Host().Name : "";
  };
  struct Case {
    float X, Y;
    const char* Found;
  };
  for (const Case& point : std::initializer_list<Case>{{-1, 0, "map"},
                                                       {1, 0, "dialog"},
                                                       {0, 1.9f, "near"},
                                                       {5, 5, ""},
                                                       {9.3f, 0, "turned"},
                                                       {8.9f, 0.9f, ""},
                                                       {12, 0, ""},
                                                       {20.9f, 0, ""},
                                                       {21.1f, 0.9f, "inner"}})
    EXPECT_EQ(at(point.X, point.Y), point.Found) << point.X << ", " << point.Y;
  EXPECT_EQ(BoxCollider::At({1, 0}, {"SpriteButton"})->Host().Name, "map");

  Node& dialog = *loop.FindRoot("things")->Find("dialog");
  dialog.SetActive(false);
  EXPECT_EQ(at(1, 0), "map");
  dialog.SetActive(true);
  dialog.Destroy();
  loop.Step();
  EXPECT_EQ(at(1, 0), "map");

  Node& twin = Node::Make("twin", loop.FindRoot("things"));
  Node& later = Node::Make("later", loop.FindRoot("things"));
  for (Node* node : {&later, &twin}) {
    node->SetPosition(Vec3(40, 0, 0));
    node->Add<BoxCollider>();
  }
  EXPECT_EQ(at(40, 0), "later");
}

class TouchTest : public testing::Test {
 protected:
  // Returns the phases of the touch in the next frames, with its position when it moves.
  std::string Frames(int count) {
    std::string seen;
    for (int i = 0; i < count; ++i) {
      input.BeginFrame();
      constexpr const char* names[] = {"-", "began", "moved", "held", "ended", "canceled"};
      seen += names[int(input.Current().Phase)];
      if (input.Current().Phase == TouchPhase::Moved) seen += std::to_string(int(input.Current().Position.x));
      seen += ' ';
    }
    return seen;
  }
  Input input;
};

TEST_F(TouchTest, EachPhaseHasItsOwnFrameAndOnlyTheFirstFingerCounts) {
  input.ReportTouch(7, TouchPhase::Began, {1, 0});
  input.ReportTouch(8, TouchPhase::Began, {50, 0});
  input.ReportTouch(7, TouchPhase::Moved, {2, 0});
  input.ReportTouch(8, TouchPhase::Moved, {51, 0});
  input.ReportTouch(7, TouchPhase::Moved, {3, 0});
  EXPECT_EQ(Frames(3), "began moved3 held ");
  input.ReportTouch(7, TouchPhase::Ended, {3, 0});
  input.ReportTouch(8, TouchPhase::Ended, {51, 0});
  input.ReportTouch(8, TouchPhase::Began, {9, 0});
  EXPECT_EQ(Frames(3), "ended began held ");
}

TEST_F(TouchTest, ASmallMovementBeforeTheEndDoesNotDelayIt) {
  const auto touch = [this](float end) {
    input.ReportTouch(1, TouchPhase::Began, {0, 0});
    input.ReportTouch(1, TouchPhase::Moved, {end, 0});
    input.ReportTouch(1, TouchPhase::Ended, {end, 0});
    return Frames(3);
  };
  EXPECT_EQ(touch(5), "began ended - ");
  EXPECT_EQ(touch(100), "began moved100 ended ");
}

TEST_F(TouchTest, CancelEndsTheCurrentTouchAndDropsPendingEvents) {
  input.ReportTouch(1, TouchPhase::Began, {1, 0});
  input.ReportBack();
  input.Cancel();
  EXPECT_EQ(Frames(2), "- - ");
  EXPECT_FALSE(input.IsBackPressed());
  input.ReportTouch(1, TouchPhase::Began, {1, 0});
  EXPECT_EQ(Frames(1), "began ");
  input.ReportTouch(1, TouchPhase::Ended, {1, 0});
  input.Cancel();
  input.ReportTouch(1, TouchPhase::Moved, {9, 0});
  EXPECT_EQ(Frames(2), "canceled - ");
}

TEST_F(TouchTest, EveryPressOfTheBackKeyLastsOneFrame) {
  input.ReportBack();
  input.ReportBack();
  for (bool pressed : {true, true, false}) {
    input.BeginFrame();
    EXPECT_EQ(input.IsBackPressed(), pressed);
  }
}

}  // namespace
}  // namespace engine
