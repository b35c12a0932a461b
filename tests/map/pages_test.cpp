// Swiping between the five pages of the map, and fitting them between the top bar and the navigation bar.
#include <gtest/gtest.h>

#include "analytics/statistics_manager.h"
#include "data/players_leaderboard_dao.h"
#include "engine/camera.h"
#include "engine/collider.h"
#include "map/map_page_sizer.h"
#include "shell/camera_helper.h"
#include "support/map_fixture.h"
#include "support/social_fixture.h"
#include "ui/vertical_scroll_controller.h"
#include "wire/leaderboard_messages.h"

namespace game {
namespace {

constexpr float PageWidth = 10.24f, PageGap = 0.23f, PageDistance = PageWidth + PageGap;

std::string NameOf(MapPage page) { return std::string(EnumNames(page)[size_t(page)]); }

class PagesTest : public testing::Test {
 protected:
  PagesTest() { map.StepUntilSettled(); }

  void Touch(engine::TouchPhase phase, engine::Vec2 world) {
    engine::Input::Instance().ReportTouch(0, phase,
                                          engine::Camera::FromBackToFront().front()->ToScreen(world));
    map.Step();
  }
  void OpenPage(MapPage page) {
    map.Pages().ShowPage(page);
    map.Step(60);
  }
  // Drags from a position by `movement` per frame, and then holds still for `stillFrames` frames before
  // releasing.
  void Drag(engine::Vec2 from, float movement, int frames, int stillFrames = 0) {
    Touch(engine::TouchPhase::Began, from);
    for (int i = 0; i < frames; ++i) Touch(engine::TouchPhase::Moved, from += engine::Vec2(movement, 0));
    map.Step(stillFrames);
    Touch(engine::TouchPhase::Ended, from);
  }
  float StripX() const { return map.At("Pages").Position().x; }

  MapFixture map{{.LevelsWon = 4}};
};

TEST_F(PagesTest, TheBarsKeepTouchesFromRowsBehindThem) {
  // The last two are the areas that some phones reserve at the edges of the screen.
  for (const auto& [name, height] :
       {std::pair{"TopPanel", 0}, {"BottomPanel", 0}, {"TopPanel", 2}, {"BottomPanel", -2}}) {
    const engine::Node& bar = map.At(name);
    for (float x = -5; x <= 5; x += 0.5f) {
      const auto* box = engine::BoxCollider::At({x, bar.WorldPosition().y + float(height)}, {"SpriteButton"});
      ASSERT_TRUE(box && box->Host().IsDescendantOf(bar)) << name << " at x = " << x << ", " << height;
      if (height != 0)
        EXPECT_FALSE(box->Host().Get<BaseButton>()) << "swipes to the home screen must not press anything";
    }
  }
}

TEST_F(PagesTest, ADragSettlesOnTheIntendedPage) {
  const struct {
    const char* Description;
    int StartSlideNo;
    float Y, Movement;
    int Frames, StillFrames, EndSlideNo;
  } cases[] = {
      {"less than half a page", 0, 0, -0.2f, 20, 5, 0},
      {"more than half a page", 0, 0, -0.2f, 30, 5, 1},
      {"a quick drag moves on by one page", 0, 0, -0.7f, 3, 0, 1},
      {"a long, quick drag as well", 0, 0, -0.9f, 10, 0, 1},
      {"to the left", 1, 0, 0.7f, 3, 0, 0},
      {"a trembling finger", 0, 0, -0.1f, 2, 0, 0},
      {"on the upper bar", 0, 8.2f, -0.7f, 10, 0, 0},
      {"on the lower bar", 0, -8.2f, -0.7f, 10, 0, 0},
      {"beyond the last page", 2, 0, -0.7f, 3, 0, 2},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.Description);
    map.Pages().SlideToPosition(c.StartSlideNo);
    map.Step(60);
    Drag({0, c.Y}, c.Movement, c.Frames, c.StillFrames);
    map.Step(60);
    EXPECT_EQ(map.Pages().CurrentSlideNo(), c.EndSlideNo);
    EXPECT_NEAR(StripX(), -PageDistance * float(c.EndSlideNo), 0.001f);
    EXPECT_TRUE(map.CanTap());
  }
}

TEST_F(PagesTest, PagesDoNotTakeTapsMeantForTheirNeighbours) {
  map.At("Pages").ForEachChild([](engine::Node& page) {
    for (const engine::BoxCollider* box : page.GetAllInChildren<engine::BoxCollider>(true)) {
      const float scale = box->Host().WorldScale().x;
      const float x = box->Host().WorldPosition().x - page.WorldPosition().x + box->Offset.x * scale;
      EXPECT_LE(std::abs(x) + box->Size.x * scale / 2, PageDistance / 2) << page.Name << box->Host().Name;
    }
  });
}

TEST_F(PagesTest, TheStripFollowsTheFingerAndStretchesAtItsEnds) {
  constexpr float step = 0.3f, distance = 10 * step;
  constexpr float dragged = distance - step;  // the touch becomes a drag with its first step
  const auto dragRight = [&] {
    Touch(engine::TouchPhase::Began, {0, 0});
    for (int i = 1; i <= 10; ++i) Touch(engine::TouchPhase::Moved, {step * float(i), 0});
    map.Step(10);
  };
  dragRight();
  EXPECT_NEAR(StripX(), dragged, 0.01f);
  Touch(engine::TouchPhase::Ended, {distance, 0});

  OpenPage(MapPage::Shop);  // the leftmost page
  const float end = StripX();
  dragRight();
  EXPECT_GT(StripX(), end + 0.5f);
  EXPECT_LT(StripX(), end + 0.6f * dragged);
  Touch(engine::TouchPhase::Ended, {distance, 0});
  map.Step(60);
  EXPECT_NEAR(StripX(), end, 0.001f);
}

TEST_F(PagesTest, ThePageStaysWhileItsListIsDragged) {
  OpenPage(MapPage::Shop);
  const float before = StripX();
  Touch(engine::TouchPhase::Began, {0, 0});
  Touch(engine::TouchPhase::Moved, {0, 1});
  for (int i = 1; i <= 10; ++i) Touch(engine::TouchPhase::Moved, {-0.7f * float(i), 1});
  EXPECT_EQ(StripX(), before);
  Touch(engine::TouchPhase::Ended, {-7, 1});
}

TEST_F(PagesTest, ADialogThatOpensDuringADragEndsIt) {
  Touch(engine::TouchPhase::Began, {0, 0});
  Touch(engine::TouchPhase::Moved, {3, 0});
  Touch(engine::TouchPhase::Moved, {3.5f, 0});
  EXPECT_FALSE(map.CanTap()) << "the button under the finger must not be clicked";
  map.Run.Dialogs.ShowDialog("SettingsDialog");
  Touch(engine::TouchPhase::Moved, {4, 0});
  Touch(engine::TouchPhase::Ended, {4, 0});
  EXPECT_TRUE(map.CanTap());
  map.Step(60);
  EXPECT_NEAR(StripX(), 0, 0.001f);
  Drag({0, 0}, -0.7f, 10);
  EXPECT_EQ(map.Pages().CurrentSlideNo(), 0) << "the dialog covers the pages";
}

TEST_F(PagesTest, ButtonsOpenThePagesAndNotifyListeners) {
  std::string events;
  ContainerManager& pages = map.Pages();
  pages.PageWillBeActive.Subscribe([&](MapPage page) { events += "to " + NameOf(page) + ", "; });
  pages.PageOpened.Subscribe([&](MapPage page) { events += "at " + NameOf(page); });
  map.Tap("BottomPanel/Leaderboard");
  map.Step(5);
  map.Tap("BottomPanel/Shop");  // before the other page has arrived
  map.Step(60);
  EXPECT_EQ(events, "to Leaderboard, to Shop, at Shop");
  EXPECT_TRUE(map.At("BottomPanel/Shop/Active").Active());
  EXPECT_FALSE(map.At("BottomPanel/Map/Active").Active());
  EXPECT_NEAR(map.At("BottomPanel/Highlight").Position().x, map.At("BottomPanel/Shop").Position().x, 0.001f);
}

TEST_F(PagesTest, AnalyticsLearnsWhenTheShopIsOpened) {
  struct Shop : IEventStatistics {
    explicit Shop(std::string& events) : Events(events) {}
    void OnOpenShop(Text, Text level, Text day) override { Events += "level " + level + ", day " + day; }
    std::string& Events;
  };
  std::string events;
  StatisticsManager::Register("test", std::make_unique<Shop>(events));
  OpenPage(MapPage::Leaderboard);
  EXPECT_EQ(events, "");
  OpenPage(MapPage::Shop);
  EXPECT_EQ(events, "level 5, day 0");
}

// Taps must not go through gaps between the buttons, however wide the screen is.
TEST_F(PagesTest, ButtonsCoverTheWholeBar) {
  for (const engine::PixelSize screen : {engine::PixelSize{1080, 1920}, {1536, 2048}}) {
    engine::Camera::SetWindowSize(screen);
    OpenPage(MapPage::Leaderboard);
    const float edge = CameraHelper->Width / 2 - 0.1f, y = map.At("BottomPanel").WorldPosition().y;
    for (float x = -edge; x < edge; x += 0.2f) {
      const engine::BoxCollider* touched =
          engine::BoxCollider::At({x, y}, {SpriteButtonListener::SpriteButtonTag, ""});
      ASSERT_TRUE(touched) << x;
      EXPECT_EQ(touched->Host().Parent(), &map.At("BottomPanel")) << x << " " << touched->Host().Name;
      EXPECT_TRUE(touched->Host().Get<BaseButton>()) << x;
    }
  }
}

TEST_F(PagesTest, ContentsFitEveryScreen) {
  const MapPageSizer& sizer = *map.Manager().CurrentMapPageSizer;
  const engine::Node& contents = map.At("Pages/Shop/Content");
  EXPECT_FLOAT_EQ(contents.Scale().x, 1);
  EXPECT_FLOAT_EQ(sizer.CurrentWidth, PageWidth);
  engine::Camera::SetWindowSize({768, 1024});
  map.Step(60);
  EXPECT_LT(contents.Scale().x, 0.9f);
  EXPECT_NEAR(sizer.CurrentWidth * contents.Scale().x, CameraHelper->Width, 0.001f);
  engine::Camera::SetWindowSize({1080, 1920});
}

TEST_F(PagesTest, ThePageAndItsListStayWhenTheScreenSizeChanges) {
  OpenPage(MapPage::Social);
  int reports = 0;
  map.Pages().PageWillBeActive.Subscribe([&](MapPage) { ++reports; });
  VerticalScrollController& offers = *map.At("Pages/Shop").GetInChildren<VerticalScrollController>(true);
  offers.ScrollToBottom();
  engine::Camera::SetWindowSize({768, 1024});
  map.Step(60);
  EXPECT_EQ(reports, 0) << "the page must not change";
  EXPECT_TRUE(offers.IsAtBottom(0.01f)) << "the list must stay at its end";
  EXPECT_NEAR(map.At("Pages/Social").WorldPosition().x, 0, 0.001f) << "the open page must stay open";
  engine::Camera::SetWindowSize({1080, 1920});
}

TEST(TallScreenTest, ListsReachTheNavigationBarWhileTheyScroll) {
  engine::Camera::SetWindowSize({816, 2260});  // a closed foldable phone
  support::SocialFixture game;
  constexpr int rowCount = 40;
  std::string teams = "null,[{}";
  for (int i = 1; i < rowCount; ++i) teams += ",{}";
  for (int i = 0; i < rowCount; ++i) game.Player.Inbox.AddEntry("Ann", "", i, InboxDAO::ASK_LIVES_TYPE);
  game.Player.Players.UpdateFromBackend({.leaderboard = std::vector<wire::PlayersLeaderboardEntry>(rowCount)},
                                        LeaderboardType::Global);
  game.LogIn();
  game.Hub().FetchSuggestedTeams();
  game.Advance(0.1);
  game.Server.Emit("response-suggest-team", teams + "]");

  const auto scrollOn = [&](MapPage page) {
    game.Map.Pages().ShowPage(page);
    game.Advance(1);
    VerticalScrollController& list =
        *game.Map.At("Pages/" + NameOf(page)).GetInChildren<VerticalScrollController>();
    const float start = list.Content->Position().y;
    for (float distance = 0; distance < 10; distance += 0.1f) {
      list.SetLocalPos(start + distance);
      float lowest = 0;
      list.Content->ForEachChild([&](engine::Node& row) { lowest = std::min(lowest, row.Position().y); });
      ASSERT_LT(list.Content->Position().y + lowest, -list.ScrollArea->Size.y / 2)
          << NameOf(page) << ", scrolled by " << distance;
    }
  };
  for (const MapPage page : {MapPage::Leaderboard, MapPage::Lives, MapPage::Social}) scrollOn(page);

  game.Hub().JoinToTeam(106, {JoinReason::JOIN});
  game.Server.Emit("response-join-team", R"(null,{"team":{"id":106,"loadedUsers":{"7":{"id":7}}}})");
  for (int id = 8; id < rowCount; ++id)
    game.Report(support::TeamEvent::Joined, R"({"id":)" + std::to_string(id) + "}");
  game.Advance(0.1);
  game.Map.Tap("Pages/Social/Content/Joined/Tabs/Members/Other");
  scrollOn(MapPage::Social);
  engine::Camera::SetWindowSize({1080, 1920});
}

}  // namespace
}  // namespace game
