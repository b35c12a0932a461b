// Tests that A/B tests are applied once, and only to the players they are meant for.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "analytics/ab_data_helper.h"
#include "analytics/event_sender.h"
#include "analytics/lumo_analytics.h"
#include "analytics/quintera_ab.h"
#include "app/game_run.h"
#include "data/keys.h"
#include "engine/archive.h"
#include "engine/clock.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "shell/addresses.h"
#include "shell/constants.h"

namespace game {
namespace {

const std::string fileServer = "https://files.example/";

// The player has won six levels.
struct AbTests : testing::Test {
  AbTests() {
    for (int no = 1; no <= 6; ++no) run.Data->Levels.SaveOrUpdateLevel(no, 1000, 3);
  }

  // Returns an A/B test as JSON. Its new values are in this file on the file server.
  static std::string Test(const std::string& type, const std::string& file,
                          const std::string& conditions = "") {
    return R"({"abtest_name": "a test", "test_types": [" )" + type + R"( "], "conditions": [)" + conditions +
           R"(], "variant": {"variant_id": 4, "file_url": ")" + fileServer + file + R"("}})";
  }
  static std::string If(const std::string& name, const std::string& value) {
    return R"({"condition_name": ")" + name + R"(", "condition_value": ")" + value + R"("})";
  }
  static void Consume(const std::string& tests) { QuinteraAB::Consume(R"({"result": [)" + tests + "]}"); }
  // Returns the files of the tests that the game is applying.
  std::string RequestedFiles() const {
    std::string names;
    for (const auto& request : http.Requests()) names += request.Request.Url.substr(fileServer.size()) + " ";
    return names;
  }

  engine::FakeClock clock;
  engine::MemoryFiles files;
  engine::FakeHttp http;
  engine::Loop loop;
  GameRun run;
};

TEST_F(AbTests, AreAppliedIfTheirConditionsAreMet) {
  const std::string tests[] = {
      Test("ego", "enough-levels", If("level", ">5") + "," + If("platform", "iOS,Android")),
      Test("ego", "too-many-levels", If("level", "< 6")),
      Test("ego", "without-facebook", If("facebook_connect", "=0")),
      Test("ego", "with-facebook", If("facebook_connect", ">0")),
      Test("ego", "this-version", If("version", "=" + std::string(Constants::ClientVersion))),
      Test("ego", "unknown-condition", If("moon", "full")),
      Test("ego", "not-a-number", If("level", "many")),
      Test("ego", "no-value", R"({"condition_name": "level"})"),
      R"({"test_types": 3})",
      "4",
      Test("ego", "no-condition")};
  std::string list;
  for (const std::string& test : tests) list += (list.empty() ? "" : ",") + test;
  Consume(list);
  EXPECT_EQ(RequestedFiles(), "enough-levels without-facebook this-version no-condition ");
}

TEST_F(AbTests, WaitForTheirLevel) {
  run.Data->SimpleProperties.UpdateOrCreateValueByKey(KeyAbWaitingList, "{ damaged");
  Consume(Test("ego", "seven", If("process_at_level", "7")) + "," +
          Test("ego", "eight", If("level", "<7") + "," + If("process_at_level", "8")) + "," +
          Test("ego", "now", If("process_at_level", "0")));
  EXPECT_EQ(RequestedFiles(), "now ");
  for (const int level : {7, 8, 9}) {
    if (level == 8) Consume(Test("ego", "far", If("process_at_level", "90")));  // the game was restarted
    run.Data->Levels.SaveOrUpdateLevel(level, 1000, 3);

    // The map must open even if the disk is full.
    run.Data->Database.ExecuteQuery("pragma query_only = 1");
    EXPECT_NO_THROW(QuinteraAB::ProcessWaitingABList());
    run.Data->Database.ExecuteQuery("pragma query_only = 0");
    EXPECT_EQ(RequestedFiles(), level < 8 ? "now " : "now eight ") << level;
  }
}

TEST_F(AbTests, CountAsAppliedOnceTheirValuesAreStored) {
  Consume(Test("ego", "a"));
  http.Respond(503);
  Consume(Test("ego", "a"));
  http.Respond(200, "Free:1\r\nInterval:3\nfree:0\nMoves:+7");
  EXPECT_TRUE(AbDataHelper::IsFreeEgoABAvailable());
  EXPECT_EQ(AbDataHelper::FreeEgoInterval(), 3);
  EXPECT_EQ(AbDataHelper::GetMoveCountAccordingToAB(), 7);
  Consume(Test("ego", "a"));
  EXPECT_EQ(RequestedFiles(), "") << "the test was already applied";
  Consume(Test("ego", "b"));
  http.Respond(200, "Interval:often");
  EXPECT_EQ(AbDataHelper::FreeEgoInterval(), 0);
}

TEST_F(AbTests, ReplaceTheirLevelsOnlyWithAValidArchive) {
  const auto folder = files.DataFolder() / "ablevels";
  files.Write(folder / "old.bin", "old", engine::FileAccess::Everyone);
  files.Write("/new.bin", "level", engine::FileAccess::Everyone);
  engine::Zip(std::vector<std::filesystem::path>{"/new.bin"}, "/levels.zip");
  const std::string archive = *files.Read("/levels.zip");

  // The game unpacks archives on another thread. Afterwards, it deletes the downloaded file.
  const auto download = [&](const std::string& content) {
    const auto file = files.DataFolder() / "ablevels.zip";
    files.Write(file, "left over from a killed game", engine::FileAccess::Everyone);
    Consume(Test("level", "levels.zip"));
    ASSERT_EQ(RequestedFiles(), "levels.zip ") << "an invalid archive must not count as applied";
    http.Respond(200, content);
    for (int i = 0; i < 20'000 && files.Exists(file); ++i)
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    ASSERT_FALSE(files.Exists(file)) << "the archive was never unpacked";
    for (int i = 0; i < 10; ++i) loop.Step(false);
  };
  download("<html>");
  EXPECT_EQ(files.List(folder), std::vector<std::string>{"old.bin"});
  download(archive);
  EXPECT_EQ(files.List(folder), std::vector<std::string>{"new.bin"});
}

TEST_F(AbTests, StoreTheValueInTheirFile) {
  const struct {
    const char *Type, *Text;
    StoredKey Key;
    std::optional<std::string> Value;
  } cases[] = {{"level_move", "other:5", KeyAbLevelMove, {}},
               {"level_move", "Level_Move: 3,2\r\n", KeyAbLevelMove, "3,2"},
               {"buy_coins", "bundle:2", KeyAbBundle, "2"},
               {"social", "social_tutorial:1", KeyAbSocialTutorial, "1"}};
  for (const auto& c : cases) {
    const std::string file = std::to_string(&c - cases);
    Consume(Test(c.Type, file));
    http.Respond(200, c.Text);
    EXPECT_EQ(run.Data->SimpleProperties.FindValueByKey(c.Key), c.Value) << c.Text;
    Consume(Test(c.Type, file));
    EXPECT_EQ(RequestedFiles(), "") << "the test was already applied";
  }
}

TEST_F(AbTests, AreRequestedOnlyIfThereIsAKey) {
  QuinteraAB::FetchABTests();
  EXPECT_TRUE(http.Requests().empty());
  SetAddress("ABTests", "https://tests.example/api/v1/");
  SetKey("ABTests", "0123");
  QuinteraAB::FetchABTests();
  EXPECT_EQ(http.Requests().front().Request.Url,
            "https://tests.example/api/v1/?jsonrpc=2.0&method=AB.getTests&id=mcc2&params="
            "{%22api_key%22:%220123%22,%22uid%22:%22%22}");
  http.Respond(200, "<html>");
}

// The request contains the player's id from the analytics service. This id is stored and never changes.
TEST_F(AbTests, AreRequestedWithTheIdOfThePlayer) {
  SetAddress("ABTests", "https://tests.example/api/v1/");
  SetKey("ABTests", "0123");
  SetKey("Analytics", "a key");
  clock.Advance(0.5);  // the id is the time of its creation, so it contains a point, which has to be encoded
  LumoAnalytics::Prepare();
  const std::string id = LumoAnalytics::GetAnalyticsUserId(), encodedPoint = "%2E";
  ASSERT_TRUE(id.ends_with(".5"));
  const std::string parameter = "%22uid%22:%22" + id.substr(0, id.size() - 2) + encodedPoint + "5%22";
  QuinteraAB::FetchABTests();
  clock.Advance(1000);
  QuinteraAB::FetchABTests();
  ASSERT_EQ(http.Requests().size(), 2u);
  for (const auto& waiting : http.Requests()) EXPECT_THAT(waiting.Request.Url, testing::HasSubstr(parameter));
  EventSender::Dispose();
}

}  // namespace
}  // namespace game
