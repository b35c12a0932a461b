// Tests of the game's startup, up to the first level or the map.
#include <gtest/gtest.h>

#include <fstream>

#include "analytics/lumo_analytics.h"
#include "analytics/statistics_manager.h"
#include "app/game_run.h"
#include "app/push_tags.h"
#include "app/screen_resolution_scaler.h"
#include "app/trial.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "engine/application.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/preferences.h"
#include "map/map_manager.h"
#include "shell/addresses.h"
#include "shell/constants.h"
#include "support/expect_failures.h"
#include "support/fake_game_server.h"
#include "support/open_game.h"
#include "support/temporary_folder.h"
#include "ui/tessary_scene_manager.h"
#include "wire/progress_messages.h"
#include "wire/session_messages.h"

namespace game {
namespace {

// One run of the whole game, without a screen, sound or network.
struct StartedGame {
  engine::Loop Loop;
  GameRun Game;

  // Steps until the first level or the map is open. Returns false if that never happens.
  bool Open() { return support::OpenGame(Loop); }
};

TEST(Start, OpensTheFirstLevelForANewPlayerInEachRun) {
  for (int i = 0; i < 2; ++i) {
    engine::MemoryFiles files;
    StartedGame run;
    ASSERT_TRUE(run.Open());
    EXPECT_EQ(*TessarySceneManager::CurrentScene, Scenes::GamePlay);
    ASSERT_TRUE(LevelBuilder::ActiveLevel());
    EXPECT_EQ(LevelBuilder::ActiveLevel()->Attempt.LevelNo, 1);
    EXPECT_TRUE(run.Game.Data->Settings.IsMusicEnabled());
    EXPECT_FALSE(LumoAnalytics::SessionId->empty()) << "the first report already needs it";
  }
}

TEST(Start, OpensTheMapForAPlayerWhoHasWonLevels) {
  engine::MemoryFiles files;
  StartedGame run;
  for (int level = 1; level <= 3; ++level) run.Game.Data->Levels.SaveOrUpdateLevel(level, 1000, 3);
  ASSERT_TRUE(run.Open());
  EXPECT_EQ(*TessarySceneManager::CurrentScene, Scenes::Map);
}

// The account was moved to this device, but the game was closed before it received the progress.
TEST(Start, OpensTheMapIfProgressMustBeFetchedFromTheServer) {
  engine::MemoryFiles files;
  StartedGame run;
  support::FakeGameServer server;
  constexpr int highestLevelWon = 30;
  server.Reply(wire::MessageTypes::PING_MSG, wire::PingResponseMessage{.serverTime = 1'700'000'000'000});
  server.Reply(wire::MessageTypes::SYNC_FULL_MSG,
               wire::SyncFullResponseMessage{.levelProgress = {{highestLevelWon, 1, 1}},
                                             .inventory = wire::InventoryMetaData{.coins = 5}});
  run.Game.Data->User.UserId = 9;
  run.Game.Data->User.Token = "moved";
  run.Game.Data->User.WriteToDb();
  run.Game.Data->User.MarkProgressMissing();
  run.Loop.LoadScene("InitialScene");
  const auto mapShowsProgress = [] {
    return TessarySceneManager::CurrentScene == Scenes::Map &&
           MapManager::Instance()->CurrentLevelNo == highestLevelWon + 1;
  };
  for (int i = 0; i < 600 && !mapShowsProgress(); ++i) {
    run.Loop.Step(false);
    if (!server.Requests().empty()) server.Respond();
  }
  EXPECT_TRUE(mapShowsProgress());
}

TEST(Start, RequestsTheABTestsOfAKnownPlayerEachTime) {
  engine::MemoryFiles files;
  engine::FakeHttp network;
  StartedGame run;
  run.Game.Data->User.UserId = 7;
  SetAddress("ABTests", "https://tests.example");
  SetKey("ABTests", "a key");
  ASSERT_TRUE(run.Open());
  EXPECT_TRUE(std::ranges::any_of(network.Requests(), [](const auto& waiting) {
    return waiting.Request.Url.starts_with("https://tests.example");
  }));
}

TEST(Start, OpensTheSceneForTestingLevelsInATrial) {
  const support::TemporaryFolder folder;
  std::ofstream(folder.Path() / "levels.json") << R"({"levels": true})";
  engine::MemoryFiles files;
  StartedGame run;
  Trial(folder.Path() / "levels.json").Apply();
  ASSERT_TRUE(run.Open());
  EXPECT_EQ(*TessarySceneManager::CurrentScene, Scenes::LevelLoader);
}

// Ends a run during a level in several ways, and checks the number of lives in the next run.
TEST(Start, ReturnsTheLifeForALevelThatACrashHasEnded) {
  struct Ending {
    const char* Name;
    void (*End)(engine::Loop& loop);
    int Lives;
  };
  const Ending endings[] = {
      {"crash", [](engine::Loop&) {}, 4},
      {"crash after returning to the foreground",
       [](engine::Loop& loop) {
         loop.Pause(true);
         loop.Pause(false);
       },
       4},
      {"ended by the system in the background", [](engine::Loop& loop) { loop.Pause(true); }, 3},
      {"quit", [](engine::Loop& loop) { loop.Quit(); }, 3},
  };
  for (const Ending& ending : endings) {
    SCOPED_TRACE(ending.Name);
    const support::TemporaryFolder folder;
    const engine::DiskFiles files(folder.Path());
    for (const int lives : {4, ending.Lives}) {
      StartedGame run;
      ASSERT_TRUE(run.Open());
      EXPECT_EQ(run.Game.Data->Lives.GetNumberOfLives(), lives);
      ending.End(run.Loop);
    }
  }
}

TEST(Start, LeavesDataOfAnotherEnvironmentUnchanged) {
  engine::MemoryFiles files;
  StartedGame run;
  engine::Preferences::Current().SetInt("Environment", 0);
  EXPECT_FALSE(run.Open());
  EXPECT_EQ(*TessarySceneManager::CurrentScene, Scenes::Start);
  EXPECT_EQ(engine::Preferences::Current().GetInt("Environment"), 0);
}

TEST(Start, GetsPastTheLoadingScreenWithAReadOnlyDatabase) {
  support::ExpectFailures();
  engine::MemoryFiles files;
  StartedGame run;
  run.Game.Data->Database.ExecuteQuery("pragma query_only = 1");
  ASSERT_TRUE(run.Open());
  EXPECT_EQ(*TessarySceneManager::CurrentScene, Scenes::GamePlay)
      << "levels are free if lives can't be stored";
}

TEST(Start, AppliesTheConfigurationWheneverItArrives) {
  struct FailureCounter : IEventStatistics {
    explicit FailureCounter(int& count) : Count(count) {}
    void OnLoadConfigFailed(Text, Text) override { ++Count; }
    int& Count;
  };
  struct Response {
    int Status;
    const char* Document;
    int MaxLevel, Failures;
  };
  for (const Response& response :
       {Response{200, R"({ "MaxLevel": 20 })", 20, 0}, Response{200, "<html>", 0, 1},
        Response{404, R"({ "MaxLevel": 20 })", 0, 1}}) {
    engine::MemoryFiles files;
    engine::FakeHttp network;
    StartedGame run;
    int failures = 0;
    StatisticsManager::Register("test", std::make_unique<FailureCounter>(failures));
    SetAddress("Config", "https://example.org/brisklet.cfg");
    ASSERT_TRUE(run.Open());
    EXPECT_EQ(Constants::Config->MaxLevel, 0);
    ASSERT_EQ(network.Requests().size(), 1u);
    network.Respond(response.Status, response.Document);
    EXPECT_EQ(Constants::Config->MaxLevel, response.MaxLevel);
    EXPECT_EQ(failures, response.Failures);
  }
}

TEST(Start, LowersTheResolutionOfWideDisplays) {
  using engine::PixelSize;
  const auto sizeFor = ScreenResolutionScaler::ResolutionFor;
  EXPECT_EQ(sizeFor({800, 1600}), (PixelSize{800, 1600}));
  EXPECT_EQ(sizeFor({1440, 2960}), (PixelSize{1152, 2368}));
  EXPECT_EQ(sizeFor({900, 1800}), (PixelSize{800, 1600}));
}

TEST(Start, StopsLoweringTheResolutionOnceThatHasFailed) {
  using engine::PixelSize;
  const support::TemporaryFolder folder;
  // Starts the game on this display, and returns what the game reports about the change of its resolution.
  const auto start = [&](PixelSize display) {
    engine::Application application({.Size = display, .HasScreen = false, .DataFolder = folder.Path()});
    std::string report;
    application.Painter().Draw();
    ScreenResolutionScaler::SetResolution(
        [&](std::string_view result, float timeout) { report = engine::Format("{0} {1}", result, timeout); });
    for (int i = 0; i < 600 && report.empty(); ++i) engine::Loop::Instance()->Step();
    EXPECT_EQ(application.RenderSize() == display, report != "Resolution Changed 0");
    return report;
  };
  EXPECT_EQ(start({1440, 2960}), "Resolution Changed 0");
  EXPECT_EQ(start({40000, 80000}), "Resolution Timeout 2") << "no graphics card can draw this size";
  EXPECT_EQ(start({1440, 2960}), "Resolution Not Changed 0") << "a failed change must not be tried again";
}

TEST(Start, CorrectsTheTagsOfThePushService) {
  engine::MemoryFiles files;
  PlayerData data;
  data.User.UserId = 7;
  data.User.UpdateUserTeam(5, "team", 1);
  data.Levels.SaveOrUpdateLevel(1, 1000, 3);  // the next level is 2
  const auto changes = PushTags::OnTagsRecieved({{"FacebookId", "old"},
                                                 {"UserIdTag", "7"},
                                                 {"LevelTag", "1"},
                                                 {"TimezoneTag", "99"},
                                                 {"TcClaimedTag", "3"},
                                                 {"VersionTag", "1"}});
  const std::string hours =
      engine::ToText(engine::Clock::Current().LocalOffset(engine::Clock::Current().UtcSeconds()) / 3600);
  EXPECT_EQ(changes.Send, (PushTags::Tags{{"LevelTag", "2"}, {"TeamIdTag", "5"}, {"TimezoneTag", hours}}));
  EXPECT_EQ(changes.Delete, (std::vector<std::string>{"FacebookId", "VersionTag", "EnvironmentTag"}));
}

}  // namespace
}  // namespace game
