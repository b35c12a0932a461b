#include "town/reward_server.h"

#include <gtest/gtest.h>

#include "engine/clock.h"
#include "engine/files.h"
#include "engine/value.h"

namespace town {
namespace {

TEST(RewardServer, LetsNewPlayersWithdrawMoneyAfterAFewWins) {
  engine::FakeClock clock;
  engine::MemoryFiles files;
  World world;
  RewardServer server(world);
  std::vector<engine::HttpField> form;
  const auto send = [&](const char* operation, std::vector<engine::HttpField> more = {}) {
    more.insert(more.end(), form.begin(), form.end());
    return engine::Value::Parse(server.Respond(operation, more).Body);
  };
  engine::Value player = send("register");
  form = {{"Token", player["Token"].AsString().substr(5)}};  // after "town."
  constexpr int twentyDollars = 2000;                        // the smallest withdrawal, in cents
  int wins = 0;
  for (; wins < 10 && player["Usd"].AsNumber() < twentyDollars; ++wins) {
    send("reward", {{"RewardId", std::to_string(int(player["LId"].AsNumber()))}});
    player = send("login");
  }
  EXPECT_LE(wins, 3);
  const engine::Value withdrawal = send("goods/20", {{"GCount", "0"}, {"Account", "me"}});
  EXPECT_EQ(withdrawal["GCount"].AsNumber(), 1) << "the number of withdrawals must increase";

  const double lives = player["Strength"].AsNumber();
  clock.SetUtcSeconds(clock.UtcSeconds() - 1800);
  EXPECT_EQ(send("gonext")["Strength"].AsNumber(), lives - 1)
      << "a new level must cost one life, even if the clock was set back";
}

TEST(RewardServer, OffersVideosAgainOnTheNextMorning) {
  engine::FakeClock clock;
  clock.SetLocalOffset(-5 * World::Hour);  // as in New York
  clock.Advance(25.5 * World::Hour);       // 20:30, when the next day has already begun in UTC
  engine::MemoryFiles files;
  World world;
  RewardServer server(world);
  const engine::Value player = engine::Value::Parse(server.Respond("register", {}).Body);
  const auto videosLeftAfter = [&](const char* operation) {
    const std::string token = player["Token"].AsString().substr(5);  // after "town."
    const engine::HttpResponse response = server.Respond(operation, {{"Token", token}});
    return engine::Value::Parse(response.Body)["DailyADStrength"].AsNumber();
  };
  const double before = videosLeftAfter("strength");
  EXPECT_EQ(videosLeftAfter("strength/adv"), before - 1);
  clock.Advance(14.0 * World::Hour);
  EXPECT_EQ(videosLeftAfter("strength"), before);
}

}  // namespace
}  // namespace town
