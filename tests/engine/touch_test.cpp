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

struct BoxTest : testing::Test {
  Loop GameLoop;

  // Returns the name of the box at this position, or an empty string.
  static std::string At(float x, float y) {
    const BoxCollider* box = BoxCollider::At({x, y}, {"SpriteButton", "DialogSpriteButton", ""});
    return box ? box->Host().Name : "";
  }
};

TEST_F(BoxTest, TheFrontmostBoxAtAPointIsFound) {
  Template::FromText("things", boxTemplate)->Instantiate();
  const struct {
    float X, Y;
    const char* Found;
  } points[] = {
      {-1, 0, "map"},
      {1, 0, "dialog"},
      {0, 1.9f, "near"},
      {5, 5, ""},
      {9.3f, 0, "turned"},  // the right corner of the turned box
      {8.9f, 0.9f, ""},     // would be inside if the box weren't turned
      {12, 0, ""},
      {20.9f, 0, ""},  // left of the box, because of its offset
      {21.1f, 0.9f, "inner"},
  };
  for (const auto& [x, y, found] : points) EXPECT_EQ(At(x, y), found) << x << ", " << y;
  EXPECT_EQ(BoxCollider::At({1, 0}, {"SpriteButton"})->Host().Name, "map") << "only boxes with this tag";
}

TEST_F(BoxTest, InactiveAndDestroyedBoxesAreIgnored) {
  Node& box = Node::Make("box");
  box.Add<BoxCollider>();
  EXPECT_EQ(At(0, 0), "box");
  box.SetActive(false);
  EXPECT_EQ(At(0, 0), "");
  box.SetActive(true);
  EXPECT_EQ(At(0, 0), "box");
  box.Destroy();
  GameLoop.Step();
  EXPECT_EQ(At(0, 0), "");
}

TEST_F(BoxTest, OfEqualBoxesTheOneOfTheLastNodeIsInFront) {
  Node& first = Node::Make("first");
  Node& last = Node::Make("last");
  last.Add<BoxCollider>();  // the order in which the boxes are added must not matter
  first.Add<BoxCollider>();
  EXPECT_EQ(At(0, 0), "last");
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
