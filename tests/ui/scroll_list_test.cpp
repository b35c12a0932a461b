// Scrolling lists, including long ones that only create nodes for the rows near the visible area.
#include <gtest/gtest.h>

#include "engine/collider.h"
#include "engine/template.h"
#include "shell/camera_helper.h"
#include "support/finger.h"
#include "ui/event_based_button.h"
#include "ui/multiple_height_pooled_vsc.h"
#include "ui/pooled_vertical_scroll_controller.h"

namespace game {
namespace {

struct Data : VariableHeightEntry {
  std::string Name;
};

class Row : public engine::Component {
 public:
  void SetContent(const Data& data) { Host().Name = data.Name; }
};
const engine::Register<Row> registered{"ScrollListTestRow"};

// The list's node is at the origin, and 6 units of the list are visible, from y = -3 to 3.
constexpr const char* scene = R"({ "name": "scene", "children": [
  { "name": "Camera", "components": { "Camera": {}, "CameraSizer": {}, "SpriteButtonListener": {} } },
  { "name": "List", "components": { "VerticalScrollController": { "ScrollArea": "Area", "Content": "Content" } },
    "children": [
      { "name": "Area", "box": { "size": [6, 6] } },
      { "name": "Content", "layer": "Dialogs", "order": 7 }
] } ]})";

constexpr float Start = 3;  // y position of the content if the list is scrolled to its first row

class ScrollListTest : public testing::Test {
 protected:
  ScrollListTest() { Steps(1); }
  void Steps(int count) {
    for (int i = 0; i < count; ++i) loop.Step();
  }
  float Y() { return list.Content->Position().y; }
  std::vector<Data> Rows(int count) {
    std::vector<Data> rows;
    for (int i = 0; i < count; ++i)
      rows.push_back({{i % 3 == 0, i % 3 == 0 ? 1.0f : 2.0f}, std::to_string(i)});
    return rows;
  }
  // Returns the names of all rows that have a node, from top to bottom.
  std::string ExistingRows() {
    std::vector<std::pair<float, std::string>> rows;
    list.Content->ForEachChild([&](engine::Node& row) { rows.emplace_back(-row.Position().y, row.Name); });
    std::sort(rows.begin(), rows.end());
    std::string names;
    for (const auto& [y, name] : rows) names += name + " ";
    return names;
  }

  engine::Loop loop;
  support::Finger finger;
  engine::Node& root = engine::Template::FromText("scene", scene)->Instantiate();
  VerticalScrollController& list = *root.Find("List")->Get<VerticalScrollController>();
  std::unique_ptr<engine::Template> small = engine::Template::FromText(
      "small", R"({ "name": "small", "sprite": {}, "components": { "ScrollListTestRow": {} } })");
  std::unique_ptr<engine::Template> big = engine::Template::FromText(
      "big", R"({ "name": "big", "sprite": {}, "components": { "ScrollListTestRow": {} } })");
};

TEST_F(ScrollListTest, TheContentFollowsTheFingerAndKeepsFlyingUntilTheNextTouch) {
  list.SetContentSize(50, true);
  EXPECT_FLOAT_EQ(Y(), Start);
  finger.Down({0, -2});
  finger.Move({0, -1.9f});
  EXPECT_FLOAT_EQ(Y(), Start) << "not far enough for a drag";
  for (int i = 0; i < 8; ++i) finger.Move({0, -1.5f + 0.4f * float(i)});
  EXPECT_GT(Y(), Start + 2);
  list.SetContentSizeAnimated(60, false);  // a new message arrives in the chat
  list.ScrollToBottomAnimated();
  const float released = Y();
  finger.Up({0, 1.3f});
  Steps(5);
  list.SetContentSizeAnimated(70, false);
  Steps(25);
  EXPECT_GT(Y(), released + 4) << "the list must keep flying";
  EXPECT_LT(Y(), released + 8) << "new messages mustn't pull the list from the finger";
  finger.Down({0, 9});
  const float stopped = Y();
  Steps(5);
  EXPECT_NEAR(Y(), stopped, 0.1f) << "any touch must stop the list";
}

TEST_F(ScrollListTest, AListThatIsPulledBeyondItsEndSpringsBack) {
  list.SetContentSize(50, true);
  finger.Down({0, 2});
  for (int i = 0; i < 60; ++i) finger.Move({0, 2 - 0.2f * float(i)});
  EXPECT_GT(Y(), Start - 3.1f) << "the list must stretch by 3 at most";
  EXPECT_LT(Y(), Start - 1);
  finger.Up({0, -9});
  Steps(120);
  EXPECT_NEAR(Y(), Start, 0.01f);
}

TEST_F(ScrollListTest, AListIsLockedIfAllItsRowsAreVisible) {
  list.SetContentSize(4, true);
  EXPECT_TRUE(list.IsLocked());
  VerticalScrollController::UnlockAllScrolls();
  EXPECT_FALSE(list.IsLocked());
}

TEST_F(ScrollListTest, TheWheelScrollsTheListUnderTheMouseWithinItsRange) {
  list.SetContentSize(50, true);
  const auto turn = [&](float notches, engine::Vec2 mouse) {
    engine::Input::Instance().ReportWheel(notches,
                                          engine::Camera::FromBackToFront().front()->ToScreen(mouse));
    Steps(60);
  };
  turn(-1, {0, 9});
  EXPECT_FLOAT_EQ(Y(), Start) << "the mouse is somewhere else";
  turn(-1, {0, 0});
  EXPECT_GT(Y(), Start + 1);
  EXPECT_LT(Y(), Start + 3);
  turn(100, {0, 0});
  EXPECT_NEAR(Y(), Start, 0.01f);
  list.Lock();
  turn(-1, {0, 0});
  list.Unlock();
  Steps(1);
  EXPECT_NEAR(Y(), Start, 0.01f) << "a locked list must ignore the wheel";
}

TEST_F(ScrollListTest, ATouchThatStopsTheListPressesNoRow) {
  const auto row = engine::Template::FromText("row", R"({
    "name": "row", "tag": "SpriteButton", "box": { "size": [6, 100] }, "components": { "EventBasedButton": {} } })");
  int clicks = 0, barClicks = 0;
  list.AddItemFromTemplate({0, 0, 0}, *row, 1).Get<EventBasedButton>()->OnClick =
      engine::Action([&] { ++clicks; });
  engine::Node& bar = row->Instantiate();
  bar.SetPosition({0, -52, -1});  // covers the lower edge of the list, up to y = -2
  bar.Get<EventBasedButton>()->OnClick = engine::Action([&] { ++barClicks; });
  list.SetContentSize(50, true);
  const auto flick = [&] {
    for (int i = 0; i < 8; ++i) i ? finger.Move({0, 0.3f * float(i)}) : finger.Down({0, 0});
    finger.Up({0, 2.1f});
    Steps(10);
  };
  flick();
  finger.Tap({0, 0});
  EXPECT_EQ(clicks, 0);
  finger.Tap({0, 0});
  EXPECT_EQ(clicks, 1) << "the list has stopped";
  flick();
  finger.Tap({0, 3.2f});
  EXPECT_EQ(clicks, 1) << "the row reaches beyond the area in which the list can be dragged";
  flick();
  finger.Tap({0, -2.5f});
  EXPECT_EQ(barClicks, 1) << "the bar isn't part of the list";
  list.SetLocalPos(Start + 7);
  for (int i = 0; i < 8; ++i) i ? finger.Move({0, -0.8f * float(i)}) : finger.Down({0, 0});
  finger.Up({0, -5.6f});
  Steps(9);
  finger.Tap({0, 0});
  EXPECT_EQ(clicks, 1) << "the list was springing back";
}

TEST_F(ScrollListTest, OnlyRowsNearTheVisibleAreaExist) {
  constexpr int nodeCount = 4;
  constexpr float rowHeight = 2, scale = 0.5f;
  PooledVerticalScrollController<Data, Row> rows(list, *small, nodeCount, scale);
  rows.SetScrollParameters(nodeCount, rowHeight, rowHeight / 2, 0);
  rows.UpdateDataProvider(Rows(10'000));
  list.SetContentSize(10'000 * rowHeight, true);
  EXPECT_EQ(ExistingRows(), "0 1 2 3 ");
  list.SetLocalPos(Start + 5000 * rowHeight);
  EXPECT_EQ(ExistingRows(), "5000 5001 5002 5003 ");
  const engine::Node& row = list.Content->Child(0);
  EXPECT_EQ(row.Layer, list.Content->Layer);
  EXPECT_EQ(row.Order, list.Content->Order + 1) << "rows must be in front of the content's background";
  EXPECT_LT(row.Scale().x, scale) << "new rows must grow, even if the list scrolls at once";
  Steps(60);
  EXPECT_FLOAT_EQ(row.Scale().x, scale);
  list.ScrollToBottom();
  EXPECT_EQ(ExistingRows(), "9997 9998 9999 ");
  rows.UpdateDataProvider(Rows(2));
  list.SetContentSize(2 * rowHeight, true);
  EXPECT_EQ(ExistingRows(), "0 1 ") << "even if the list is locked now";
  rows.ClearAll();
  EXPECT_EQ(ExistingRows(), "");
}

TEST_F(ScrollListTest, RowsOfDifferentHeightsHaveNoGapsBetweenThem) {
  MultipleHeightPooledVSC<Data, Row> rows(list, {big.get(), small.get()}, {2, 2}, 1);
  constexpr int nodeCount = 3;
  rows.SetScrollParameters(nodeCount, 0);
  rows.UpdateDataProvider(Rows(9));  // heights 1 2 2, 1 2 2, 1 2 2
  list.SetContentSize(15, true);
  EXPECT_EQ(ExistingRows(), "0 1 2 ");
  EXPECT_FLOAT_EQ(list.Content->Child(1).Position().y, -2);
  list.SetLocalPos(Start + 1);
  EXPECT_EQ(ExistingRows(), "1 2 3 ") << "a border belongs to the lower row";
  list.SetLocalPos(Start + 5.5f);
  EXPECT_EQ(ExistingRows(), "3 4 5 ");
}

}  // namespace
}  // namespace game
