// Scene changes behind the loading screen.
#include <gtest/gtest.h>

#include <fstream>
#include <functional>

#include "analytics/statistics_manager.h"
#include "app/scene_changes.h"
#include "board/level_builder.h"
#include "data/player_data.h"
#include "engine/camera.h"
#include "engine/label.h"
#include "engine/loop.h"
#include "engine/mesh.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "support/assets_folder.h"
#include "support/expect_failures.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

// A scene that is ready after `ReadyAfter` seconds.
class SlowScene : public engine::Component {
 public:
  static constexpr float UsualTime = 1 / 6.0f;
  static inline float ReadyAfter = UsualTime;
  void OnCreated() override { _loadingScreenHold = TessarySceneManager::HoldLoadingScreen(); }
  void OnFrame() override {
    if (float(++_frames) >= ReadyAfter * 60) _loadingScreenHold.Release();
  }

 private:
  int _frames = 0;
  engine::Hold _loadingScreenHold;
};
const engine::Register<SlowScene> registered{"SceneChangeTestSlow"};

struct Statistics : IEventStatistics {
  explicit Statistics(std::string& events) : Events(events) {}
  void OnLevelEnter(Text key, Text level, Text type) override { Events += key + level + " "; }
  void OnLoginDaily(Text key) override { Events += key + " "; }
  std::string& Events;
};

class SceneChangeTest : public testing::Test {
 protected:
  SceneChangeTest() {
    engine::Node::Make("SceneManager").Add<TessarySceneManager>();
    std::filesystem::create_directory(folder.Path() / "scenes");
    Scene("GamePlayScene", "SceneChangeTestSlow");
    Scene("LevelLoaderScene", "SceneChangeTestSlow");
    StatisticsManager::Register("test", std::make_unique<Statistics>(events));
    TessarySceneManager::CurrentScene = Scenes::LevelLoader;
  }
  ~SceneChangeTest() override { StatisticsManager::Clear(); }
  void Scene(const std::string& name, const std::string& component) {
    std::ofstream(folder.Path() / "scenes" / (name + ".json"))
        << R"({ "name": "root", "components": { ")" << component << R"(": {} } })";
  }
  void Steps(int count) {
    for (int i = 0; i < count; ++i) loop.Step();
  }
  // Steps until the condition is true, for ten seconds at most. Returns whether it is true.
  bool StepUntil(const std::function<bool()>& condition) {
    for (int i = 0; i < 600 && !condition(); ++i) Steps(1);
    return condition();
  }

  std::string events;
  engine::Loop loop;
  PlayerData data;
  SceneChanges changes;
  LoadingScreenDisplayer& screen =
      *engine::Template::Find("Shell/LoadingScreen")->Instantiate().Get<LoadingScreenDisplayer>();
  support::AssetsFolder folder;  // created last, because the loading screen needs the game's assets
};

TEST_F(SceneChangeTest, TheLoadingScreenStaysUntilTheNewSceneIsReady) {
  LevelBuilder::OpenedAttempt->LevelNo = 5;
  TessarySceneManager::Load(Scenes::GamePlay);
  EXPECT_TRUE(TessarySceneManager::IsInLoading());
  EXPECT_EQ(TessarySceneManager::SceneToBeLoaded, Scenes::GamePlay);
  Steps(10);
  EXPECT_EQ(loop.SceneName(), "") << "the screen fades in first";
  ASSERT_TRUE(StepUntil([&] { return loop.SceneName() == "GamePlayScene"; }));
  TessarySceneManager::HideLoading([this] { events += "late "; });  // as if a late response had arrived
  EXPECT_TRUE(LoadingScreenDisplayer::IsLoadingBeingDiplayed());
  EXPECT_EQ(TessarySceneManager::CurrentScene, Scenes::LevelLoader);
  ASSERT_TRUE(StepUntil([] { return !TessarySceneManager::IsInLoading(); }));
  EXPECT_EQ(TessarySceneManager::CurrentScene, Scenes::GamePlay);
  EXPECT_TRUE(screen.RenderGroup->Host().Active()) << "the screen must still be fading out";
  EXPECT_FALSE(LoadingScreenDisplayer::IsLoadingBeingDiplayed())
      << "a screen that fades out must count as gone";
  EXPECT_EQ(events, "late LevelEnter5 ");
}

TEST_F(SceneChangeTest, TheLoadingScreenCoversTheWholeDisplay) {
  TessarySceneManager::ShowLoading(LoadingType::FacebookLoading);
  for (const engine::PixelSize display : {engine::PixelSize{1080, 2400}, {1600, 1800}, {1080, 1920}}) {
    engine::Camera::SetWindowSize(display);
    Steps(1);
    const engine::Vec3 covered = screen.CarLoadingBackground->Host().WorldScale();
    EXPECT_GE(covered.x, screen.RenderGroup->Width());
    EXPECT_GE(covered.y, screen.RenderGroup->Height());
  }
}

TEST_F(SceneChangeTest, PlayersInCashModeReportNoDailyLogin) {
  for (const Scenes map : {Scenes::MapForCash, Scenes::Map}) changes.OnSceneEntered(Scenes::Start, map);
  EXPECT_EQ(events, "LoginDaily ");
}

// Players can already use the map in the last half second of the scene change. A loading screen that appears
// during that time must disappear again.
TEST_F(SceneChangeTest, ALoadingScreenOverANewMapDisappearsAgain) {
  Scene("NewMapScene", "SceneChangeTestSlow");
  TessarySceneManager::Load(Scenes::Map);
  ASSERT_TRUE(StepUntil([&] {
    return loop.SceneName() == "NewMapScene" && !LoadingScreenDisplayer::IsLoadingBeingDiplayed();
  }));
  ASSERT_TRUE(TessarySceneManager::IsInLoading());
  TessarySceneManager::ShowLoading(LoadingType::Loading);
  Steps(1);
  TessarySceneManager::HideLoading();
  Steps(60);
  EXPECT_FALSE(LoadingScreenDisplayer::IsLoadingBeingDiplayed());
}

TEST_F(SceneChangeTest, TwoLoadsInOneFrameRunInTurnBehindOneLoadingScreen) {
  TessarySceneManager::Load(Scenes::GamePlay);
  TessarySceneManager::Load(Scenes::LevelLoader);
  int shown = 0;
  for (int i = 0; i < 60; ++i) {  // both scenes are ready before that
    loop.Step();
    if (LoadingScreenDisplayer::IsLoadingBeingDiplayed()) ++shown;
    EXPECT_EQ(LoadingScreenDisplayer::IsLoadingBeingDiplayed(), i + 1 == shown)
        << "the screen must not disappear in between";
  }
  EXPECT_EQ(loop.SceneName(), "LevelLoaderScene");
  EXPECT_EQ(TessarySceneManager::CurrentScene, Scenes::LevelLoader);
}

// The loading screen takes 0.3 s to appear, and only then the scene is loaded. The hint begins to appear
// after 1.3 s and is fully visible after 1.5 s.
TEST_F(SceneChangeTest, AHintOnlyAppearsDuringALongLoadAndStaysUntilItIsRead) {
  constexpr float readingTime = 1.2f;
  // Changes to a scene that takes this long to get ready, and returns how long the hint was fully visible.
  const auto secondsVisible = [this](float readyAfter) {
    SlowScene::ReadyAfter = readyAfter;
    TessarySceneManager::Load(Scenes::GamePlay);
    int frames = 0;
    for (int i = 0; i < 600 && TessarySceneManager::IsInLoading(); ++i, Steps(1))
      if (screen.InfoText->Color.A == 1 && screen.InfoPicture->Color.A == 1) ++frames;
    SlowScene::ReadyAfter = SlowScene::UsualTime;
    Steps(30);  // until the screen has faded out
    return float(frames) / 60;
  };
  EXPECT_EQ(secondsVisible(0.9f), 0);
  EXPECT_NEAR(secondsVisible(1.1f), readingTime, 0.02f);
  EXPECT_NEAR(secondsVisible(5), 0.3f + 5 - 1.5f, 0.2f) << "the hint must stay until the scene is ready";
}

TEST_F(SceneChangeTest, AMissingSceneEndsTheSceneChange) {
  support::ExpectFailures(1);
  TessarySceneManager::Load(Scenes::LevelEdit);
  ASSERT_TRUE(StepUntil([] { return !TessarySceneManager::IsInLoading(); }));
  EXPECT_FALSE(LoadingScreenDisplayer::IsLoadingBeingDiplayed());
  EXPECT_EQ(TessarySceneManager::CurrentScene, Scenes::LevelLoader);
}

TEST_F(SceneChangeTest, AFailingCallbackDoesNotStopTheSceneChange) {
  struct : SceneChangeListener {
    void OnSceneLeaving(Scenes, Scenes) override { throw std::runtime_error("leaving"); }
  } listener;
  TessarySceneManager::HideLoading([] { throw std::runtime_error("hiding"); });
  TessarySceneManager::Load(Scenes::GamePlay);
  ASSERT_TRUE(StepUntil([] { return !TessarySceneManager::IsInLoading(); }));
  EXPECT_EQ(TessarySceneManager::CurrentScene, Scenes::GamePlay);
  support::ExpectFailures(2);
}

TEST_F(SceneChangeTest, ACallbackIsCalledOnceEvenIfItsFadeIsReplaced) {
  std::string done;
  screen.ShowLoading(LoadingType::Loading, [&] { done += "in "; });
  screen.StartFadeOut([&] { done += "out "; });
  EXPECT_EQ(done, "in ");
  Steps(30);  // until the screen has faded out
  EXPECT_EQ(done, "in out ");
  EXPECT_FALSE(screen.RenderGroup->Host().Active());
  screen.ShowLoading(LoadingType::Initial, [&] { done += "splash"; });
  EXPECT_EQ(screen.Splash->Get<engine::Sprite>()->Color.A, 1)
      << "the splash screen must be visible immediately";
  Steps(1);
  EXPECT_EQ(done, "in out splash");
}

}  // namespace
}  // namespace game
