// Requests to the game server other than commands.
#include <array>

#include "backend/backend_test.h"
#include "backend/network_helper.h"
#include "backend/remote_config_checker.h"
#include "wire/remote_data_messages.h"

namespace game {
namespace {

using NetworkTest = BackendTest;

TEST_F(NetworkTest, MeasuresTheSpeedAtMostOnceAMinute) {
  SetAddress("ConnectionProbe", "https://page.example/");
  std::vector<PingTimes> results;
  const auto requestPing = [&] {
    NetworkHelper::RequestPing([&](const PingTimes& times) { results.push_back(times); });
  };
  for (int i = 0; i < 2; ++i) requestPing();
  for (const char* url : {"https://page.example/", "https://game.example/"})
    for (const double seconds : {0.25, 0.5, 0.75}) {
      ASSERT_EQ(server.Requests().size(), 1u);
      EXPECT_EQ(server.Requests().front().Request.Url, url);
      clock.Advance(seconds);
      server.Respond(NoNetwork);
    }
  ASSERT_EQ(results.size(), 2u) << "a measurement in progress must be used by all callers";
  for (const PingTimes& times : results) {
    EXPECT_EQ(times.PublicPage, (std::array{250, 500, 750}));
    EXPECT_EQ(times.GameServer, times.PublicPage);
  }

  clock.Advance(10);
  requestPing();
  EXPECT_EQ(results.size(), 3u) << "the last result must be used for a minute";
  EXPECT_TRUE(server.Requests().empty());
  clock.Advance(60);
  requestPing();
  EXPECT_EQ(server.Requests().size(), 1u);
}

TEST_F(NetworkTest, AcceptsOnlyNewerDocuments) {
  constexpr int storedVersion = 4, newVersion = 5;
  const std::string document = wire::Write(wire::RemoteConfigData{newVersion, "{}", {}});
  const struct {
    const char* Name;
    int Status;
    std::string Body;
    bool IsAccepted = false;
  } cases[] = {{"a newer document", 200, document, true},
               {"no newer document", 204, ""},
               {"an empty one", 200, ""},
               {"a page from another server", 200, "<html>"},
               {"a gateway's error", 502, document}};
  for (const auto& test : cases) {
    SCOPED_TRACE(test.Name);
    std::optional<bool> isAccepted;
    RemoteConfigChecker::FetchData<wire::RemoteConfigData>("badwords", storedVersion, [&](const auto& newer) {
      isAccepted = newer && newer->version == newVersion;
    });
    EXPECT_EQ(server.Requests().front().Request.Url, "https://game.example/badwords");
    EXPECT_EQ(server.Requests().front().Request.Fields.at(0).Value, std::to_string(storedVersion));
    server.Respond(test.Status, test.Body);
    EXPECT_EQ(isAccepted, test.IsAccepted);
  }
}

}  // namespace
}  // namespace game
