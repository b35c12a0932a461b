// What the map shows when it opens, and what players can do there.
#include <gtest/gtest.h>

#include <random>

#include "analytics/statistics_manager.h"
#include "data/keys.h"
#include "engine/clock.h"
#include "engine/null_renderer.h"
#include "engine/painter.h"
#include "engine/template.h"
#include "events/crown_rush_event_manager.h"
#include "map/more_levels_dialog_animation.h"
#include "play/map_tutorial.h"
#include "shell/constants.h"
#include "support/event_fixture.h"
#include "support/expect_failures.h"
#include "support/map_fixture.h"
#include "support/recording_sound.h"
#include "ui/audio_manager.h"
#include "ui/fading_and_floating_text.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

constexpr const char* LevelButtonText = "Pages/Map/Bottom/LevelButton/Button/Face/Text";
constexpr const char* LevelButtonPath = "Pages/Map/Bottom/LevelButton/Button";
constexpr const char* StarCount = "Pages/Map/Bottom/StarChest/Button/Closed/Count";
constexpr int OpeningSteps = 30;  // steps after which a dialog has opened

class MapAfterWin : public testing::TestWithParam<Scenes> {};
// The map shows the last win when the player returns from the level (GamePlay). If the game was closed during
// the celebration, the map shows the win after the next start (Start).
INSTANTIATE_TEST_SUITE_P(From, MapAfterWin, testing::Values(Scenes::GamePlay, Scenes::Start));

TEST_P(MapAfterWin, StarsFlyIntoTheChestAndTheNextLevelIsUnlocked) {
  const auto from = [](PlayerData&) { TessarySceneManager::CurrentScene = GetParam(); };
  MapFixture map({.LevelsWon = 22, .Stars = 20, .StarsJustWon = 3, .BeforeOpening = from});
  EXPECT_EQ(map.TextAt(LevelButtonText), "Level 22");
  EXPECT_EQ(map.TextAt(StarCount), "17/20");
  EXPECT_FALSE(map.CanTap());
  map.Tap(LevelButtonPath);
  EXPECT_EQ(map.Front(), "");

  std::string counts;
  for (int i = 0; i < 600 && map.Chain().AnimationFlowInProgress; ++i) {
    map.Step();
    if (!counts.ends_with(map.TextAt(StarCount) + " ")) counts += map.TextAt(StarCount) + " ";
  }
  EXPECT_EQ(counts, "17/20 18/20 19/20 20/20 ");
  EXPECT_TRUE(map.At("Pages/Map/Bottom/StarChest/Button/Open").Active()) << "the chest is full";
  EXPECT_EQ(map.TextAt(LevelButtonText), "Level 23");
  EXPECT_TRUE(map.CanTap());
  EXPECT_FALSE(LevelBuilder::LastLevel->MovedToNextLevel);
}

// Three problems at once: the record of the last win is invalid, the crown rush has ended since the previous
// run, and nothing can be stored.
TEST(MapTest, ThePlayerCanContinueOnAFullDisk) {
  ::support::ExpectFailures();
  engine::FakeClock clock;
  constexpr int id = 12, duration = 1000;  // of the crown rush
  MapFixture map({.LevelsWon = 30, .BeforeOpening = [&](PlayerData& data) {
                    EventDataHelper::Instance()->UpdateEventsFromBackend(
                        {support::EventFixture::Event(id, GeneralEventManager::CROWN_RUSH, duration)});
                    GeneralEventManager::CrownRush()->InfoPopupDisplayedAutomatically();
                    data.SimpleProperties.UpdateOrCreateValueByKey(KeyPendingWin, "{ broken");
                    data.Database.ExecuteQuery("pragma query_only = 1");
                    clock.Advance(duration + 1);
                  }});
  map.StepUntilSettled();
  EXPECT_EQ(map.TextAt(LevelButtonText), "Level 31");
  map.Tap(LevelButtonPath);
  map.Step(OpeningSteps);
  EXPECT_EQ(map.Front(), "PrelevelDialog");
  map.Press("Close");
  map.Step(OpeningSteps);
  EXPECT_EQ(map.Front(), "");
}

TEST(MapTest, AFullChestOpensWithTheLastStar) {
  MapFixture map({.LevelsWon = 22, .Stars = 22, .StarsJustWon = 3});
  EXPECT_EQ(map.TextAt(StarCount), "19/20");
  ASSERT_TRUE(map.StepUntil([&] { return map.TextAt(StarCount) == "20/20"; })) << "the first star must count";
  const uint64_t firstStar = map.Loop.FrameNumber();
  const engine::Node& open = map.At("Pages/Map/Bottom/StarChest/Button/Open");
  ASSERT_TRUE(map.StepUntil([&] { return open.Active(); }));
  constexpr uint64_t framesBetweenStars = 18;  // 0.3 s
  EXPECT_EQ(map.Loop.FrameNumber() - firstStar, 2 * framesBetweenStars)
      << "the chest must wait for the other two stars";
}

// If both phones of a player have won stars, there can be more than fit into the chest. If both have opened
// it, there can be fewer than were just won.
TEST(MapTest, TheStarCountStaysBetween0And20) {
  for (const auto& [stars, count] : {std::pair{25, "20/20"}, {0, "0/20"}}) {
    MapFixture map({.LevelsWon = 22, .Stars = stars, .StarsJustWon = 3});
    EXPECT_EQ(map.TextAt(StarCount), count);
    map.StepUntilSettled();
    EXPECT_EQ(map.TextAt(StarCount), count);
  }
}

TEST(MapTest, TheFirstStarsAreExplained) {
  MapFixture map({.LevelsWon = 2, .Stars = 2, .StarsJustWon = 2});
  const auto isExplained = [&] {
    const auto* tutorial = map.Loop.FindFirst<MapTutorial>();
    return tutorial && tutorial->ContinueButton->Active() && map.CanTap();
  };
  ASSERT_TRUE(map.StepUntil(isExplained));
  map.Step(OpeningSteps);
  EXPECT_TRUE(map.Chain().AnimationFlowInProgress);
  MapTutorial* tutorial = map.Loop.FindFirst<MapTutorial>();
  EXPECT_NE(tutorial->MessageText->Text().find("20"), std::string::npos) << "the stars that fill the chest";
  map.Tap(LevelButtonPath);
  EXPECT_EQ(map.Front(), "") << "only the tutorial can be tapped";
  map.Tap(engine::Vec2(tutorial->ContinueButton->WorldPosition()));
  map.StepUntilSettled();
  EXPECT_FALSE(map.Loop.FindFirst<MapTutorial>(true));
  EXPECT_EQ(map.TextAt(LevelButtonText), "Level 3");
  EXPECT_FALSE(MapTutorial::ShouldDisplayStarChestStarTutorial());
}

TEST(MapTest, RepeatedTapsOnTheLevelButtonOpenOneDialog) {
  struct LevelStarts : IEventStatistics {
    explicit LevelStarts(std::string& events) : Events(events) {}
    void OnLevelStart(Text, Text level) override { Events += level + " "; }
    std::string& Events;
  };
  std::string events;
  MapFixture map({.LevelsWon = 4});
  StatisticsManager::Register("test", std::make_unique<LevelStarts>(events));
  map.StepUntilSettled();
  EXPECT_EQ(map.TextAt(LevelButtonText), "Level 5");
  for (int i = 0; i < 5; ++i) map.Tap(LevelButtonPath);
  EXPECT_EQ(map.Front(), "PrelevelDialog");
  EXPECT_EQ(map.Text("Ribbon/Title"), "Level 5");
  map.Manager().OnLevelStopClick(5);
  EXPECT_EQ(events, "5 ");
  map.Step(OpeningSteps);
  map.Press("Close");
  EXPECT_EQ(map.Front(), "");
}

TEST(MapTest, ButtonsAreAudible) {
  ::support::RecordingSound sound;
  MapFixture map({.LevelsWon = 4});
  engine::Node::Make("AudioManager").Add<AudioManager>();
  map.StepUntilSettled();
  sound.Log();  // discards earlier sounds
  map.Tap(LevelButtonPath);
  EXPECT_EQ(sound.Log(), "ui_click");
  map.WaitForDialog("PrelevelDialog");
  sound.Log();
  map.Press("Close");
  EXPECT_EQ(sound.Log(), "ui_close");
}

TEST(MapTest, TheMapIgnoresTapsWhileALevelIsLoading) {
  MapFixture map({.LevelsWon = 4});
  engine::Node::Make("SceneManager").Add<TessarySceneManager>();
  engine::Template::Find("Shell/LoadingScreen")->Instantiate();
  map.StepUntilSettled();
  map.Tap(LevelButtonPath);
  map.Step(OpeningSteps);
  map.Press("Play");
  map.Tap(LevelButtonPath);
  EXPECT_TRUE(TessarySceneManager::IsInLoading());
  EXPECT_EQ(map.Front(), "");
}

// Full chests, the daily bonus and the level button all move on the same beat. Between two beats, the map
// doesn't have to be redrawn.
TEST(MapTest, AnIdleMapIsSeldomRedrawn) {
  struct Screen : engine::NullRenderer {
    using NullRenderer::NullRenderer;
    void Present() override { ++Pictures; }
    int Pictures = 0;
  } screen{{1080, 1920}};
  MapFixture map({.LevelsWon = 34, .Stars = 20, .StarsJustWon = 3, .DailyBonus = true});
  map.StepUntilSettled();
  engine::Painter painter(screen);
  const auto watch = [&](int frames) {
    screen.Pictures = 0;
    for (int i = 0; i < frames; ++i) map.Step(), painter.DrawFrame();
  };
  for (const MapPage page : {MapPage::Map, MapPage::Shop, MapPage::Lives}) {
    SCOPED_TRACE(int(page));
    map.Pages().ShowPage(page);
    watch(720);  // until the page has opened and has come to rest
    constexpr int framesPerBeat = 432;
    watch(2 * framesPerBeat);
    EXPECT_LT(screen.Pictures, 400) << "out of " << 2 * framesPerBeat;
    EXPECT_GT(screen.Pictures, 100) << "the map must still move now and then";
  }
}

TEST(MapTest, AfterTheLastLevelTheButtonSaysThatThereAreNoMore) {
  Constants::Config->MaxLevel = 6;
  for (const int won : {5, 6}) {
    MapFixture map({.LevelsWon = won});
    Constants::Config->MaxLevel = 6;
    MoreLevelsDialogAnimation::WasShown = true;
    map.StepUntilSettled();
    map.Tap(LevelButtonPath);
    EXPECT_EQ(map.Front(), won == 5 ? "PrelevelDialog" : "MoreLevelsDialog");
    engine::ResetPerRun();
  }
}

TEST(MapTest, WithoutLivesThePlayerIsLedToTheLivesPage) {
  MapFixture map({.LevelsWon = 4});
  LifeStatusHelper& lives = map.Run.Data->Lives;
  while (lives.UseLife()) {
  }
  map.StepUntilSettled();
  map.Step(60);
  EXPECT_EQ(map.TextAt("TopPanel/Lives/Icon/Count"), "0");
  map.Tap(LevelButtonPath);
  map.Step(OpeningSteps);
  map.Press("Play");
  EXPECT_EQ(map.Front(), "NoLivesLeftMapDialog");
  map.Step(OpeningSteps);
  map.Press("AskFriends");
  map.Step(OpeningSteps);
  EXPECT_EQ(map.Front(), "");
  EXPECT_EQ(map.Pages().GetActivePage(), MapPage::Lives);
}

// An event starts while the player is choosing boosters. Players without lives then leave for the lives page.
TEST(MapTest, AnEventIsShownWhenTheDialogBeforeTheLevelCloses) {
  for (const bool hasLives : {true, false}) {
    SCOPED_TRACE(hasLives);
    MapFixture map({.LevelsWon = 60});
    while (!hasLives && map.Run.Data->Lives.UseLife()) {
    }
    map.StepUntilSettled();
    map.Tap(LevelButtonPath);
    map.Step(OpeningSteps);
    EventDataHelper::Instance()->UpdateEventsFromBackend(
        {support::EventFixture::Event(12, GeneralEventManager::CROWN_RUSH)});
    map.Manager().StartAnimationFlowOnFocusIn();
    EXPECT_EQ(map.Front(), "PrelevelDialog");
    map.Press(hasLives ? "Close" : "Play");
    map.Step(OpeningSteps);
    if (!hasLives) map.Press("AskFriends");
    map.Step(OpeningSteps);
    EXPECT_EQ(map.Front(), "CrownRushInfoDialog");
    map.Press("Button");
    map.Step(OpeningSteps);
    EXPECT_EQ(map.Front(), "");
  }
}

TEST(MapTest, ButtonsLeadToMoreCoinsAndLives) {
  MapFixture map({.LevelsWon = 4});
  map.StepUntilSettled();
  map.Tap("TopPanel/Coins/More");
  EXPECT_EQ(map.Pages().GetActivePage(), MapPage::Shop);
  map.Tap("TopPanel/Lives/More");
  EXPECT_EQ(map.Front(), "") << "players with full lives must not be offered more";
  map.Run.Data->Lives.UseLife();
  map.Tap("TopPanel/Lives/More");
  EXPECT_EQ(map.Front(), "NoLivesLeftMapDialog");
}

TEST(MapTest, EpisodesHaveDifferentLengths) {
  const struct {
    int Episode, First, Last;
  } cases[] = {{0, 1, 20},     {10, 181, 200}, {11, 201, 240}, {13, 281, 320},
               {14, 321, 350}, {15, 351, 400}, {16, 401, 450}, {50, 1751, 1800}};
  for (const auto& [episode, first, last] : cases)
    EXPECT_EQ(MapManager::GetLevelsForEpisode(episode), std::pair(first, last)) << episode;
}

TEST(MapTest, TheMapStaysUsableAfterAThousandTapsAndDrags) {
  MapFixture map({.LevelsWon = 8, .Stars = 5, .StarsJustWon = 2});
  std::mt19937 random(3);
  const auto randomBelow = [&](int end) { return int(random() % unsigned(end)); };
  const auto anywhere = [&] { return engine::Vec2(randomBelow(1080), randomBelow(1920)); };
  const auto touch = [&](engine::TouchPhase phase) {
    engine::Input::Instance().ReportTouch(0, phase, anywhere());
    map.Step(1 + randomBelow(3));
  };
  for (int i = 0; i < 1000; ++i) {
    touch(engine::TouchPhase::Began);
    for (int moves = randomBelow(4); moves > 0; --moves) touch(engine::TouchPhase::Moved);
    if (randomBelow(15) == 0) map.Manager().StartAnimationFlowOnFocusIn();
    if (randomBelow(15) == 0) engine::Input::Instance().ReportBack();
    if (randomBelow(4) == 0) map.Pages().SlideToPosition(0);
    touch(randomBelow(10) ? engine::TouchPhase::Ended : engine::TouchPhase::Canceled);
    map.Step(randomBelow(30));
    if (map.Front() == "PrelevelDialog")
      map.Run.Dialogs.CloseCurrentDialog();  // so that the player stays on the map
    ASSERT_TRUE(MapManager::Instance()) << "the player has left the map with touch " << i;
  }
  map.Run.Dialogs.ClearAll(true);
  map.Step(60);
  map.StepUntilSettled();
  EXPECT_TRUE(map.CanTap());
  map.Tap("BottomPanel/Map");
  map.Step(60);
  map.Tap(LevelButtonPath);
  EXPECT_EQ(map.Front(), "PrelevelDialog");
}

// Writing to the disk would delay the opening of the map.
TEST(MapTest, OpeningTheMapAgainStoresNothing) {
  MapFixture map({.LevelsWon = 12});
  map.StepUntilSettled();
  const auto changes = [&] { return map.Run.Data->Database.ExecuteQuery("select total_changes()")[0][0]; };
  const DbValue before = changes();
  map.Loop.LoadScene("NewMapScene");
  map.Step(3);
  map.StepUntilSettled();
  EXPECT_EQ(changes(), before);
}

}  // namespace
}  // namespace game
