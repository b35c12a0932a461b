// Requests to the game server other than commands.
#include "backend/backend_test.h"
#include "backend/network_helper.h"
#include "backend/remote_config_checker.h"
#include "engine/clock.h"
#include "wire/remote_data_messages.h"

namespace game {
namespace {

struct NetworkTest : BackendTest {
  engine::FakeClock clock;
};

TEST_F(NetworkTest, MeasuresTheSpeedAtMostOnceAMinute) {
  SetAddress("ConnectionProbe", "https://page.example/");
  std::vector<int> durations;
  const auto requestPing = [&] {
    NetworkHelper::RequestPing([&](const PingTimes& times) {
      durations.insert(durations.end(), {times.PublicPage[2], times.GameServer[0]});
    });
  };
  requestPing();
  for (const char* url : {"https://page.example/", "https://game.example/"})
    for (int i = 0; i < 3; ++i) {
      ASSERT_EQ(server.Requests().size(), 1u);
      EXPECT_EQ(server.Requests().front().Request.Url, url);
      clock.Advance(0.25 * (i + 1));
      server.Respond({.Result = engine::HttpResult::Error});
      if (durations.empty() && i == 0) requestPing();
    }
  EXPECT_EQ(durations.size(), 6u);
  clock.Advance(10);
  requestPing();
  EXPECT_EQ(durations, (std::vector{750, 250, 750, 250, 750, 250, 750, 250}));
  EXPECT_TRUE(server.Requests().empty());
  clock.Advance(60);
  requestPing();
  EXPECT_EQ(server.Requests().size(), 1u);
}

TEST_F(NetworkTest, AcceptsOnlyNewerDocuments) {
  const std::string document = wire::Write(wire::RemoteConfigData{5, "{}", {}});
  struct Case {
    int Status;
    std::string Body;
    int Version;
  };
  for (const Case& test :
       {Case{200, document, 5}, {204, "", 0}, {200, "", 0}, {200, "<html>", 0}, {502, document, 0}}) {
    std::optional<int> version;
    RemoteConfigChecker::FetchData<wire::RemoteConfigData>(
        "badwords", 4, [&](const auto& newer) { version = newer ? newer->version : 0; });
    EXPECT_EQ(server.Requests().front().Request.Url, "https://game.example/badwords");
    EXPECT_EQ(server.Requests().front().Request.Fields.at(0).Value, "4");
    server.Respond(test.Status, test.Body);
    EXPECT_EQ(version, test.Version) << test.Status << test.Body;
  }
}

}  // namespace
}  // namespace game
