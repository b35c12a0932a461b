// The parts that many dialogs and pages are made of (assets/templates/Kit).
#include <gtest/gtest.h>

#include "app/game_run.h"
#include "data/inventory_item_type.h"
#include "engine/assets.h"
#include "engine/clock.h"
#include "engine/collider.h"
#include "engine/keyboard.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "engine/texts.h"
#include "map/tab_page.h"
#include "social/name_input.h"
#include "support/dialog_driver.h"
#include "support/dialog_scene.h"
#include "ui/camera_sizer.h"
#include "ui/countdown.h"
#include "ui/fading_and_floating_text.h"
#include "ui/input_field.h"
#include "ui/kick_button.h"
#include "ui/player_row.h"
#include "ui/pooled_vertical_scroll_controller.h"
#include "ui/reward_cell.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

class KitTest : public testing::Test {
 protected:
  KitTest() { support::OpenDialogScene(); }
  engine::Node& Show(const char* text) {
    engine::Node& node = engine::Template::FromText("piece", text)->Instantiate();
    driver.Step(2);
    return node;
  }
  // Returns all texts that the player can read, separated by spaces.
  static std::string VisibleTexts(const engine::Node& piece) {
    std::string texts;
    for (const engine::Label* label : piece.GetAllInChildren<engine::Label>())
      if (!label->Text().empty()) texts += (texts.empty() ? "" : " ") + label->Text();
    return texts;
  }
  // Returns the names of those parts that are visible, separated by spaces.
  static std::string VisibleOf(const engine::Node& piece, std::initializer_list<const char*> parts) {
    std::string names;
    for (const char* part : parts)
      if (piece.Find(part)->Active()) names += (names.empty() ? "" : " ") + std::string(part);
    return names;
  }

  engine::FakeClock clock;
  engine::MemoryFiles files;
  engine::Loop loop;
  GameRun run;
  DialogDriver driver;
};

TEST_F(KitTest, ACountdownIsRightAfterTheGameWasInTheBackground) {
  engine::Node& piece = Show(R"({ "use": "Kit/countdown" })");
  Countdown& countdown = *piece.Get<Countdown>();
  const auto text = [&] { return countdown.Time->Text(); };
  int finished = 0;
  countdown.Start(3 * 3600 + 60, [&] { ++finished; });
  EXPECT_EQ(text(), "3h 1m left");
  driver.Step(120);
  EXPECT_EQ(text(), "3h 1m left") << "the clock has stopped";
  clock.Advance(3 * 3600 + 57.5);
  driver.Step(20);  // until the clock's hand has turned
  EXPECT_EQ(text(), "3s");
  EXPECT_NEAR(countdown.Hand->Rotation().z, -90, 0.5f) << "a quarter turn for each second";
  EXPECT_EQ(finished, 0);
  clock.Advance(100);
  driver.Step(2);
  EXPECT_EQ(text(), "Finished");
  EXPECT_EQ(finished, 1);
  countdown.ShowsSeconds = true;
  countdown.Start(25 * 3600 + 60 + 1);
  EXPECT_EQ(text(), "25:01:01");
}

TEST_F(KitTest, CoinsForTheFirstPlacesAreShownAsAPileAndOtherPrizesAsAPicture) {
  engine::Node& piece = Show(R"({ "use": "Kit/prize" })");
  RewardCell& cell = *piece.Get<RewardCell>();
  const struct {
    int Rank;
    Reward Earned;
    const char* Text;
    bool IsPile;
  } cases[] = {{2, {InventoryItemType::Coins, 500}, "500", true},
               {5, {InventoryItemType::Coins, 200}, "200", false},
               {1, {InventoryItemType::Hammer, 3}, "x3", false},
               {5, {InventoryItemType::Rocket, 2}, "x2", false},
               {9, {}, "", false},
               {3, {InventoryItemType::Coins, 0}, "", false}};
  for (const auto& [rank, earned, text, isPile] : cases) {
    SCOPED_TRACE(testing::Message() << earned.Amount << " for rank " << rank);
    cell.Show(earned, rank);
    EXPECT_EQ(VisibleTexts(piece), text);
    for (int place = 1; place <= 3; ++place)
      EXPECT_EQ(cell.CoinRewards[size_t(place - 1)]->Active(), isPile && place == rank);
    EXPECT_EQ(cell.InventoryItem->Host().Active(), *text && !isPile);
  }
}

TEST_F(KitTest, RowsOfThePlayerAndOfLeadersLookDifferent) {
  engine::Node& piece = Show(R"({ "use": "Events/member_row" })");
  PlayerRow& row = *piece.Get<PlayerRow>();
  const auto pictures = [&] { return VisibleOf(piece, {"Layout/Medal", "Layout/Own", "Layout/Other"}); };
  row.ShowRank(2);
  row.ShowName("<b>Gorvin", false);
  EXPECT_EQ(VisibleTexts(piece), "<b>Gorvin");
  EXPECT_EQ(pictures(), "Layout/Medal Layout/Other");
  row.ShowRank(4);
  row.ShowName("Pelto", true, true);
  EXPECT_EQ(VisibleTexts(piece), "4 Pelto Leader");
  EXPECT_EQ(pictures(), "Layout/Own");
}

TEST_F(KitTest, ARowsBubbleOpensAndClosesWithTapsOnTheRow) {
  Show(R"({ "name": "rows", "children": [
    { "name": "One", "tag": "SpriteButton", "at": [0, 2], "box": { "size": [6, 1] },
      "components": { "KitTestRow": {}, "EventBasedButton": { "OnClick": "KitTestRow.Tap" } },
      "children": [{ "name": "Bubble", "use": "Team/popup" }] },
    { "name": "Two", "tag": "SpriteButton", "at": [0, -3], "box": { "size": [6, 1] },
      "components": { "KitTestRow": {}, "EventBasedButton": { "OnClick": "KitTestRow.Tap" } },
      "children": [{ "name": "Bubble", "use": "Team/popup" }] } ] })");
  const auto open = [&] {
    std::string names;
    for (const char* row : {"One", "Two"})
      if (loop.FindRoot("rows")->Find(row)->Find("Bubble")->Active()) names += row;
    return names;
  };
  constexpr engine::Vec2 rowOne{0, 2}, rowTwo{0, -3}, bubbleOfRowTwo{0, -4.9f}, elsewhere{0, 5};
  const auto tap = [&](engine::Vec2 position) {
    driver.Tap(position);
    driver.Step(30);  // until the bubble has its full size
  };
  tap(rowOne);
  EXPECT_EQ(open(), "One");
  tap(rowOne);
  EXPECT_EQ(open(), "");
  tap(rowOne);
  tap(rowTwo);
  EXPECT_EQ(open(), "Two") << "only one bubble may be open";
  tap(bubbleOfRowTwo);
  EXPECT_EQ(open(), "Two") << "a tap on the bubble itself must not close it";
  tap(elsewhere);
  EXPECT_EQ(open(), "");
}

class TestRow : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override {
    fields.Action("Tap", [this] { Host().Find("Bubble")->Get<KickButton>()->Toggle(); });
  }
  void SetContent(int number) { Host().Name = std::to_string(number); }
};
const engine::Register<TestRow> registered{"KitTestRow"};

TEST_F(KitTest, TabsShowOnePageAndBeginWithTheFirst) {
  engine::Node& piece = Show(R"({ "name": "tabs",
    "components": { "TabContainer": { "TabButtons": ["A", "B"], "TabPages": ["PageA", "PageB"] } },
    "children": [
      { "name": "A", "use": "Kit/tab", "at": [-2, 4] }, { "name": "B", "use": "Kit/tab", "at": [2, 4] },
      { "name": "PageA", "components": { "TabPage": {} } },
      { "name": "PageB", "components": { "TabPage": {} } } ] })");
  const auto visible = [&] {
    return VisibleOf(piece, {"A/Chosen", "A/Other", "B/Chosen", "B/Other", "PageA", "PageB"});
  };
  EXPECT_EQ(visible(), "A/Chosen B/Other PageA");
  driver.Tap({2, 4});  // on tab B
  EXPECT_EQ(visible(), "A/Other B/Chosen PageB");
  piece.SetActive(false);
  piece.SetActive(true);
  EXPECT_EQ(visible(), "A/Chosen B/Other PageA");
}

TEST_F(KitTest, NamesAreCleanedUpWhileTheyAreTyped) {
  engine::Node& piece = Show(R"({ "name": "form", "children": [
    { "name": "Name", "use": "Kit/text_input",
      "components": { "NameInput": { "ActiveButton": "../On", "DeactiveButton": "../Off" } } },
    { "name": "On" }, { "name": "Off" } ] })");
  NameInput& name = *piece.Find("Name")->Get<NameInput>();
  InputField& field = *piece.Find("Name")->Get<InputField>();
  const auto button = [&] { return VisibleOf(piece, {"On", "Off"}); };
  EXPECT_EQ(button(), "Off");
  name.Open();
  const auto write = [&](const char* text) {
    engine::Keyboard::Instance().Text = text;
    driver.Step();
    return field.Text();
  };
  EXPECT_EQ(write("  ab_"), "ab_");
  EXPECT_EQ(button(), "Off");
  engine::Keyboard::Instance().PressEnter();  // closes the field
  driver.Step();
  EXPECT_FALSE(name.Validate());  // opens it again
  EXPECT_EQ(ToastManager::Instance()->ErrorMessage->TextItSelf->Text(),
            "Please type at least three letters.");
  EXPECT_EQ(write(" #12345678901234567890"), "123456789012345")
      << "the name must be cut after it was cleaned up";
  EXPECT_EQ(button(), "On");
  driver.Tap({0, -5});  // outside of the field
  EXPECT_TRUE(field.IsOpen());

  name.EnableInput(false);
  EXPECT_EQ(button(), "Off");
  EXPECT_FALSE(field.IsOpen());
  name.EnableInput(true);

  name.AllowsAllLetters = true;
  name.Open();
  EXPECT_EQ(write(" <b>Ana</b>  漢😀 "), "Ana 漢😀 ");
  EXPECT_EQ(name.Name(), "Ana 漢😀");
}

// On tall screens, the list shows more rows, and its upper edge stays where it is.
TEST_F(KitTest, AListInADialogScrollsAndUsesTallScreens) {
  const engine::Node& usualList = Show(R"({ "use": "Kit/list" })");  // ignores the height of the screen
  const float usualHeight = usualList.Find("Rows")->Get<VerticalScrollController>()->ScrollArea->Size.y;

  engine::Camera::SetWindowSize({900, 2000});
  driver.Step();
  engine::Node& piece = Show(R"({ "name": "dialog", "components": {
      "TallScreenStretch": { "Stretched": ["List", "List/Rows"], "Lowered": ["Button"], "Part": 0.3 } },
    "children": [{ "name": "List", "use": "Kit/list" }, { "name": "Button", "at": [0, -6] }] })");
  VerticalScrollController& list = *piece.Find("List/Rows")->Get<VerticalScrollController>();
  const float extraHeight = 0.3f * 7 * (20 - 16) / 9;  // 30 % of the difference between 9:20 and 9:16
  EXPECT_NEAR(piece.Find("Button")->Position().y, -6 - extraHeight, 0.001f);
  EXPECT_NEAR(list.ScrollArea->Size.y, usualHeight + extraHeight, 0.001f);

  constexpr int rowCount = 10'000, visibleCount = 15;
  constexpr float rowHeight = 1.4f, contentHeight = rowCount * rowHeight;
  const auto row = engine::Template::FromText("row", R"({ "components": { "KitTestRow": {} } })");
  PooledVerticalScrollController<int, TestRow> rows(list, *row, visibleCount, 1);
  rows.SetScrollParameters(visibleCount, rowHeight, rowHeight / 2, 3);
  rows.UpdateDataProvider(std::vector<int>(rowCount));
  list.SetContentSize(contentHeight, false);
  const engine::Node& first = list.Content->Child(0);
  EXPECT_NEAR(first.WorldPosition().y, (usualHeight - rowHeight) / 2, 0.001f)
      << "the first row must be where it is on short screens";
  list.ScrollToBottom();
  EXPECT_NEAR(list.Content->Position().y - contentHeight, -list.ScrollArea->Size.y / 2, 0.01f);
  engine::Camera::SetWindowSize({1080, 1920});
  driver.Step(2);
  EXPECT_NEAR(list.ScrollArea->Size.y, usualHeight, 0.001f);
}

// Labels shrink long text, but only down to a minimum size. Even then, no text may be too wide or have too
// many lines.
TEST_F(KitTest, TheTextsOfAllLanguagesFitIntoTheDialogs) {
  constexpr std::string_view folder = "Dialogs/";
  std::vector<engine::Ref<Dialog>> dialogs;
  for (const std::string& name : engine::Template::AllNames())
    if (name.starts_with(folder)) dialogs.emplace_back(run.Dialogs.ShowDialog(name.substr(folder.size())));
  ASSERT_GT(dialogs.size(), 50u);
  for (const std::string& file : engine::ListAssets("texts", ".json")) {
    ASSERT_TRUE(engine::SetLanguage(file));
    for (const auto& dialog : dialogs)
      for (const engine::Label* label : dialog->Host().GetAllInChildren<engine::Label>(true)) {
        const std::string where = dialog->Host().Name + " " + file + " " + label->Text();
        if (label->Width > 0) EXPECT_LE(label->TextWidth(), label->Width + 0.01f) << where;
        const engine::TextLayout& layout = label->Layout();
        if (!layout.Lines.empty()) EXPECT_EQ(layout.Lines.back().End, layout.Positions.size()) << where;
      }
  }
}

}  // namespace
}  // namespace game
